#pragma once

#include "Platform/Gui/IQVHosted.h"
#include "Platform/Gui/IQVScrollBar.h"

// A text of several lines to type into. Positions count UTF-16 units; a line break counts one and reads as
// CR. Every change of text, selection and focus raises QVEvent::RichEditNotify.
struct IQVRichEdit : ComExtension<IQVRichEdit, IQVHosted>
{
    static constexpr GUID iid = "{74F415C7-E9E3-4DC8-9117-0B4E9174AD63}"_guid;

    // What "dwNotify" tells.
    enum Notify : uint32_t
    {
        Focused = 256,
        TextChanged = 768,
        SelectionChanged = 1794
    };
    struct Range
    {
        int32_t start;
        int32_t end; // exclusive

        bool operator==(const Range&) const = default;
    };

    IQVRichEdit();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void Clear() { SetText({}); }
    void SetText(std::u16string_view text);
    std::u16string GetText() const;
    int32_t GetLength() const;
    // (0, -1) is everything, (n, n) the caret, (-1, -1) the caret at the end.
    void SetSel(int32_t start, int32_t end);
    Range GetSel() const;
    void ReplaceSel(std::u16string_view text);
    // For typing and pasting, in UTF-16 units; below 1: none.
    void SetLimit(int32_t units) { m_limit = units; }
    int32_t GetLimit() const { return m_limit; }
    void SetReadOnly(bool readOnly);
    bool IsReadOnly() const;
    void SetFont(std::u16string_view font) { SetAttribute("font", font); }
    void SetTextColor(uint32_t argb);
    void ScrollCaret();

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    void OnFocused() override;
    void ArrangeChildren() override;

private:
    void Tell(Notify what);
    void OnTextChanged();
    void OnSelectionChanged();
    void OnScrolled();

    const ComPtr<IQVScrollBar> m_bar = Make<IQVScrollBar>();
    int32_t m_limit = 0;
    int32_t m_changeEnd = 0; // of the last change of the text
    bool m_isSetByCode = false;
    Range m_toldSelection{0, 0};
};
