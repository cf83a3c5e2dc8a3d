#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVSliderState;

// A value to be dragged. Its range and step come from the layout.
struct IQVSlider : ComExtension<IQVSlider, IQVControl>
{
    static constexpr GUID iid = "{99C51143-F3BB-47EC-8D7D-6156FF1C4B6F}"_guid;

    IQVSlider();
    ~IQVSlider() override;

    // Raises no event.
    void SetValue(int32_t value);
    int32_t GetValue() const;

private:
    const std::unique_ptr<QVSliderState> m_slider;
};
