#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVRichTextState;

// A text of items with their own fonts and colours. Links among them can be clicked (QVEvent::ItemClick).
// With a width of its own it breaks lines there.
struct IQVRichText : ComExtension<IQVRichText, IQVControl>
{
    static constexpr GUID iid = "{84C8769A-EEBB-4304-BC37-1420E5766AE9}"_guid;

    IQVRichText();
    ~IQVRichText() override;

    // The kind is "text" or "link". The record: "content" and, where the element's own look does not do,
    // "font" (a name of the style file), "normalColor", "highlightColor", "pushedColor", "underLiner".
    HRESULT AppendItem(std::u16string_view kind, IKZData* item);
    // The same record, with "Type" 2 for a link; null beyond the last.
    ComPtr<IKZData> GetItem(size_t index) const;
    void AppendText(std::u16string_view text, uint32_t argb);
    void Clear();
    // The items follow each other from the right. Each one keeps the direction of its own letters.
    void SetRunsLeft(bool runsLeft);
    void SetFont(std::u16string_view font) { SetAttribute("font", font); }
    // The room that the text needs.
    SIZE GetContentSize();

protected:
    SIZE CalcSize(int32_t width, int32_t height) override;
    void Draw(QVPainter& painter) override;
    bool Act(QVMessage& message) override;

private:
    const std::unique_ptr<QVRichTextState> m_text;
};
