#pragma once

#include "Platform/Gui/IQVHosted.h"

// A drop-down list.
struct IQVComboBox : ComExtension<IQVComboBox, IQVHosted>
{
    static constexpr GUID iid = "{E38394B6-6763-4CE6-ADA2-0D2AA1BF28F5}"_guid;

    IQVComboBox();

    void Clear();
    void AddItem(std::u16string_view text, std::u16string_view data = {});
    // Raises QVEvent::SelectionChange inside the call.
    void Select(int32_t index);
    // Selects the entry with that text.
    void SetText(std::u16string_view text);
    // -1 without a selection.
    int32_t GetSelected() const;
    // Empty without a selection.
    std::u16string GetText() const;
    std::u16string GetItemData(int32_t index) const;
    // The greatest height of the open list, in units.
    void SetDropHeight(int32_t height);

protected:
    void Draw(QVPainter& painter) override;
};
