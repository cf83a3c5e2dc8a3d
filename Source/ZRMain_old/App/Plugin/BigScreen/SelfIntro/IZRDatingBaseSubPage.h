#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"

// A sub-page of ZRSelfIntroPage, for guests who introduce themselves. The page sets the seats, then shows and
// starts the sub-page, and later hides and stops it.
struct IZRDatingBaseSubPage : ComExtension<IZRDatingBaseSubPage, IQVControl>
{
    static constexpr GUID iid = "{0541B408-844A-4930-8939-2E1D173451C0}"_guid;

    virtual void Start() {}
    virtual void Stop() {}
};

using ZRDatingBaseSubPageImpl = ControlBase<IZRDatingBaseSubPage>;
