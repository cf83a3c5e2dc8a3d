#pragma once

#include "Platform/Gui/IQVElement.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/RichText.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/TinyImage.h"

// An element that stands in an item, as a child of the view's own.
struct QVObjt
{
    // Of the first value.
    enum Flags : uint32_t
    {
        TakesWidth = 1,
        AboveText = 4
    };

    uint32_t id;
    ComPtr<IQVFrame> element;
    uint32_t value1;
    uint32_t value2;
};

// One message of the view: a rich text that finds addresses and room tickets in what is added to it, with a
// background and at most one element.
class CViewItemBase : public CRichText
{
public:
    // A coloured background reaches so many units beyond the item's left and bottom edge.
    static constexpr int32_t overhang = 4;

    void SetType(int32_t type) { m_type = type; }
    int32_t GetType() const { return m_type; }
    void SetTag(uint32_t tag) { m_tag = tag; }
    uint32_t GetTag() const { return m_tag; }
    // The view counts it from wherever its first item once stood.
    void SetTop(int64_t top) { m_top = top; }
    int64_t GetTop() const { return m_top; }
    void SetClickData(TCLICKDATA data) { m_clickData = std::move(data); }
    virtual bool CanTrim() const { return true; }
    virtual bool IsPinned() const { return false; }

    void SetTicketLinkColor(COLORREF colour) { m_ticketColour = colour; }
    void SetUrlLinkColor(COLORREF colour) { m_urlColour = colour; }
    using CRichText::AddText;
    int32_t AddText(std::u16string_view text, bool parseAddresses, bool parseTickets);

    // --- Backgrounds; the first of the three that is set shows. The clip is in units from the item's corner,
    // and an empty one is none.

    void SetBackgroundImage(TexturePtr image, const RECT& clip = {});
    void SetBackgroundNineGrid(const CTinyImage& picture, const RECT& edges);
    void SetBackground(uint32_t argb);

    // --- The element

    bool AddFrame(QVObjt record);
    bool HasFrame() const { return m_frame.has_value(); }
    const std::optional<QVObjt>& GetFrame() const { return m_frame; }
    // In pixels from the item's corner.
    RECT GetFrameRect() const;
    // The element may have another size now.
    void RefreshFrameSize();
    // Tells the view.
    void DetachFrame();

    void Compose(int32_t width) override;
    int32_t GetWidth() const override { return std::max(CRichText::GetWidth(), m_frameSize.cx); }
    void Draw(CCanvas& canvas, const RECT& rect, const RECT& clip) const;

    // Without element and pictures behind it …
    void ClearDecor();
    // … and with nothing at all that would show in its next use.
    void Reset();

private:
    static constexpr COLORREF defaultColour = 0x70AD47;

    void OnPlainClick() override;
    void AddWithTickets(std::u16string_view text);
    SIZE MeasureFrame() const;

    int32_t m_type = -1;
    uint32_t m_tag = 0;
    int64_t m_top = 0;
    TCLICKDATA m_clickData;
    COLORREF m_ticketColour = defaultColour;
    COLORREF m_urlColour = defaultColour;

    TexturePtr m_image;
    RECT m_imageClip;
    std::optional<CTinyImage> m_nineGrid;
    RECT m_nineGridEdges;
    uint32_t m_backgroundArgb = 0;

    std::optional<QVObjt> m_frame;
    SIZE m_frameSize;
};
