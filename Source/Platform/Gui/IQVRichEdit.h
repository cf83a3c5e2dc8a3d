#pragma once

#include "Platform/Gui/IQVHosted.h"
#include "Platform/Gui/IQVRichObject.h"
#include "Platform/Gui/IQVScrollBar.h"

class ClipboardData;
class QVRichField;

// Decides what a rich edit gives away (copy, cut, drag) and what it takes (paste, drop). Where the callback
// gives or takes nothing, the edit uses plain text.
struct IQVRichEditCallback : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{00020D03-0000-0000-C000-000000000046}"_guid;

    // The selection, in all its formats.
    virtual ClipboardData GetClipboardData() = 0;
    virtual bool CanPaste(const ClipboardData& data) = 0;
    // Replaces the selection. Whatever this inserts is one step of undo.
    virtual HRESULT Paste(const ClipboardData& data) = 0;
};

// A text of several lines to type into, with objects in it. Positions count UTF-16 units; a line break counts
// one and reads as CR, an object counts one and reads as `objectMark`. Points are pixels from the element's
// top left corner. Every change of text, selection and focus raises QVEvent::RichEditNotify.
struct IQVRichEdit : ComExtension<IQVRichEdit, IQVHosted>
{
    static constexpr GUID iid = "{74F415C7-E9E3-4DC8-9117-0B4E9174AD63}"_guid;

    static constexpr char16_t objectMark = 0xFFFC;

    // What "dwNotify" tells.
    enum Notify : uint32_t
    {
        // A key or an input method is about to add "dwParam" units, whether or not the limit lets it.
        Typing = 1,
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
    // A stretch of text, or one object.
    struct Piece
    {
        std::u16string text;
        ComPtr<IQVRichObject> object;
    };

    IQVRichEdit();
    ~IQVRichEdit() override;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // --- Content

    void Clear() { SetText({}); }
    // Replaces everything, with nothing to undo. The limit does not count here: a stored text is shown whole.
    void SetText(std::u16string_view text);
    std::u16string GetText() const;
    int32_t GetLength() const;
    std::vector<Piece> GetContent(Range range = {0, -1}) const;

    // (0, -1) is everything, (n, n) the caret, (-1, -1) the caret at the end.
    void SetSel(int32_t start, int32_t end);
    Range GetSel() const;
    // ReplaceSel and InsertObject replace the selection. False when the limit kept some or all of the new
    // content out.
    bool ReplaceSel(std::u16string_view text);
    bool InsertObject(IQVRichObject* object, bool belowBaseline);

    // The longest text that the edit takes, in UTF-16 units; below 1: no limit. A cluster of characters is
    // never cut in two.
    void SetLimit(int32_t units);
    int32_t GetLimit() const;
    // How many units may take the place of the selection.
    int32_t GetRoom() const;
    void SetReadOnly(bool readOnly);
    bool IsReadOnly() const;
    // An input method shows text that is not decided yet.
    bool IsComposing() const;

    // --- Clipboard

    // The edit lets go of the callback when it is destroyed.
    void SetCallback(IQVRichEditCallback* callback);
    void Cut();
    void Copy();
    void Paste();
    bool CanPaste() const;

    // --- Looks. Spacing and indent are units, hold for the whole text, and leave nothing to undo.

    void SetFont(std::u16string_view font) { SetAttribute("font", font); }
    void SetTextColor(uint32_t argb);
    // The least height of a line.
    void SetLineSpacing(int32_t units);
    void SetIndent(int32_t units);
    void ScrollCaret();

    // --- Places

    // Where a click puts the caret.
    int32_t CharFromPos(POINT point) const;
    // The top of the caret at that position.
    POINT PosFromChar(int32_t index) const;
    // The part of the element in which the text is seen.
    RECT GetClientRect() const;
    // Null when there is no object at the point.
    ComPtr<IQVRichObject> ObjectFromPos(POINT point, int32_t* index = nullptr) const;
    // Empty for an object that is not in the text.
    RECT GetObjectRect(const IQVRichObject& object) const;

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    void OnFocused() override;
    void OnDestroy() override;
    void ArrangeChildren() override;
    bool Act(QVMessage& message) override;
    bool OnNativeEvent(QVNativeEvent& event) override;

private:
    friend class QVRichField;

    QVRichField& Field() const;
    Range Within(Range range) const;
    void Tell(Notify what, uint32_t param = 0);
    void OnSelectionChanged();
    void OnScrolled();

    const ComPtr<IQVScrollBar> m_bar = Make<IQVScrollBar>();
    Range m_toldSelection{0, 0};
};
