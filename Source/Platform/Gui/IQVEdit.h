#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVEditState;

// A line of text to type into.
struct IQVEdit : ComExtension<IQVEdit, IQVControl>
{
    static constexpr GUID iid = "{8C396638-81AF-42CF-AC98-93E00457D256}"_guid;

    IQVEdit();
    ~IQVEdit() override;

    void SetText(std::u16string_view text);
    std::u16string GetText() const;
    void SetFont(std::u16string_view font);
    // Shown while the field is empty.
    void SetPromptText(std::u16string_view text);
    // In UTF-16 units; 0: none.
    void SetLimit(int32_t units);

private:
    const std::unique_ptr<QVEditState> m_edit;
};
