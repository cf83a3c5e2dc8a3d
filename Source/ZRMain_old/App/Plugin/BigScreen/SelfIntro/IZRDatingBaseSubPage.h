#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"

// One way to show who introduces. Its page gives it the seats, shows it and starts it; later it hides it and
// stops it.
struct IZRDatingBaseSubPage : ComExtension<IZRDatingBaseSubPage, IQVControl>
{
    static constexpr GUID iid = "{0541B408-844A-4930-8939-2E1D173451C0}"_guid;

    virtual void Start() {}
    virtual void Stop() {}
};

using ZRDatingBaseSubPageImpl = ControlBase<IZRDatingBaseSubPage>;
