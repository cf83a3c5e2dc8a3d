#pragma once

#include "Platform/Gui/IQVElement.h"

// Puts its children one below the other, side by side, or in rows that wrap, in order of creation and with
// their margins between them. Hidden children take no room, unless they are to keep it. Without a size of its
// own, it takes that of its content.
struct IQVPanel : ComExtension<IQVPanel, IQVControl>
{
    static constexpr GUID iid = "{FCAA4CE1-0CCE-4D72-BC81-E95F3CCB86D9}"_guid;

    IQVPanel();

    // "V", "H" or "WRAP".
    void SetOrient(std::u16string_view orient);

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    SIZE CalcSize(int32_t width, int32_t height) override;
    void ArrangeChildren() override;

private:
    enum class Orient : uint8_t
    {
        Vertical,
        Horizontal,
        Wrap
    };

    template <class Visit>
    void ForEachStackedChild(Visit visit) const;
    // The room that the content needs. The children are also placed if `place` is true, and else only
    // measured.
    SIZE Stack(SIZE room, bool place);
    SIZE StackLine(SIZE room, bool place);
    SIZE StackRows(int32_t width, bool place);

    Orient m_orient = Orient::Vertical;
};
