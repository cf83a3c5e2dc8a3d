#pragma once

#include "Platform/Gui/IQVElement.h"

struct IZRSeat;

// The control that shows one seat.
struct IZRSeatCtrl : ComExtension<IZRSeatCtrl, IQVControl>
{
    static constexpr GUID iid = "{0839A042-567C-47BC-988E-8972243EB57F}"_guid;

    virtual ComPtr<IZRSeat> GetSeat() = 0;
    // True while a face that the user has sent covers the head. Nothing pops up from the head then.
    virtual bool IsShowingEmotionFace() { return false; }
};
