#pragma once

#include "Platform/Gui/IQVHosted.h"

// A line of text to type into.
struct IQVEdit : ComExtension<IQVEdit, IQVHosted>
{
    static constexpr GUID iid = "{8C396638-81AF-42CF-AC98-93E00457D256}"_guid;

    // With a huge text in its line, the window would stand still.
    static constexpr int32_t DefaultLimit = 10'000;

    IQVEdit();

    // The limit does not count here: a stored text is shown whole.
    void SetText(std::u16string_view text);
    std::u16string GetText() const;
    void SelectAll();
    void SetFont(std::u16string_view font) { SetAttribute("font", font); }
    // Shown while the field is empty.
    void SetPromptText(std::u16string_view text);
    // The longest text that can be typed, in UTF-16 units; 0: no limit. A cluster is never cut in two. Unless
    // this is called, it is DefaultLimit.
    void SetLimit(int32_t units);

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    bool Act(QVMessage& message) override;
    void OnFocused() override;
};
