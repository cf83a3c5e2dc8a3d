#pragma once

#include "Platform/Gui/IQVElement.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichText/RichText.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/TinyImage.h"

// An element that is shown in an item. Its parent is the view's element.
struct QVObjt
{
    // The flags in value1.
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

// A message in the view: a rich text with a background and at most one element. Addresses and room tickets in
// its text become links.
class CViewItemBase : public CRichText
{
public:
    // A coloured background reaches so many units beyond the item's left and bottom edge.
    static constexpr int32_t overhang = 4;

    void SetType(int32_t type) { m_type = type; }
    int32_t GetType() const { return m_type; }
    void SetTag(uint32_t tag) { m_tag = tag; }
    uint32_t GetTag() const { return m_tag; }
    // The origin of the tops is arbitrary, so that removing the first item changes no other.
    void SetTop(int64_t top) { m_top = top; }
    int64_t GetTop() const { return m_top; }
    void SetClickData(TCLICKDATA data) { m_clickData = std::move(data); }
    virtual bool CanTrim() const { return true; }
    virtual bool IsPinned() const { return false; }

    void SetTicketLinkColor(COLORREF colour) { m_ticketColour = colour; }
    void SetUrlLinkColor(COLORREF colour) { m_urlColour = colour; }
    using CRichText::AddText;
    int32_t AddText(std::u16string_view text, bool parseAddresses, bool parseTickets);

    // --- Backgrounds. If several are set, the first of these is shown. The clip is in units from the item's
    // corner; an empty one does not clip.

    void SetBackgroundImage(TexturePtr image, const RECT& clip = {});
    void SetBackgroundNineGrid(const CTinyImage& picture, const RECT& edges);
    void SetBackground(uint32_t argb);

    // --- The element

    bool AddFrame(QVObjt record);
    bool HasFrame() const { return m_frame.has_value(); }
    const std::optional<QVObjt>& GetFrame() const { return m_frame; }
    // The element's place, in pixels from the item's corner.
    RECT GetFrameRect() const;
    // To be called when the element may have another size.
    void RefreshFrameSize();
    // Removes the element, and tells the view.
    void DetachFrame();

    void Compose(int32_t width) override;
    int32_t GetWidth() const override { return std::max(CRichText::GetWidth(), m_frameSize.cx); }
    void Draw(CCanvas& canvas, const RECT& rect, const RECT& clip) const;

    // Removes the element and the pictures behind the text.
    void ClearDecor();
    // Removes everything, so that the item can be used again.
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
