#pragma once

#include "Platform/Gui/IQVElement.h"

// A value to be dragged, from left to right or, in a high element, upwards. Its range and step come from the
// layout ("min", "max", "step").
struct IQVSlider : ComExtension<IQVSlider, IQVControl>
{
    static constexpr GUID iid = "{99C51143-F3BB-47EC-8D7D-6156FF1C4B6F}"_guid;

    IQVSlider();

    // Kept within the range. Raises no event.
    void SetValue(int32_t value);
    int32_t GetValue() const { return m_value; }

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    void Draw(QVPainter& painter) override;
    bool Act(QVMessage& message) override;

private:
    bool IsUpright() const { return GetSize().cy > GetSize().cx; }
    int32_t ValueAt(POINT screen) const;
    // The user moves the thumb. Raises SliderMove if that changes the value.
    void MoveTo(int32_t value);

    int32_t m_min = 0;
    int32_t m_max = 100;
    int32_t m_step = 1;
    int32_t m_value = 0;
};
