#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVRichTextState;

// A text of runs with their own fonts and colours; links among them can be clicked (QVEvent::ItemClick).
struct IQVRichText : ComExtension<IQVRichText, IQVControl>
{
    static constexpr GUID iid = "{84C8769A-EEBB-4304-BC37-1420E5766AE9}"_guid;

    IQVRichText();
    ~IQVRichText() override;

    // The kind is "text" or "link". The record: "label", "content", "font", "normalColor", "highlightColor",
    // "pushedColor", "underLiner", "cursor".
    HRESULT AppendItem(std::u16string_view kind, IKZData* item);
    // The same record, with "Type" 2 for a link; null beyond the last.
    ComPtr<IKZData> GetItem(size_t index) const;
    void AppendText(std::u16string_view text, uint32_t argb);
    void Clear();
    void SetFont(std::u16string_view font);
    SIZE GetContentSize() const;

private:
    const std::unique_ptr<QVRichTextState> m_runs;
};
