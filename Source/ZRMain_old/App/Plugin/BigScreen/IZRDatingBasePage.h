#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"

struct IZRDatingStage;

// What the dating screen shows during one stage. A page is hidden whenever it is told anything: it is shown
// and hidden by the screen, never by itself.
struct IZRDatingBasePage : ComExtension<IZRDatingBasePage, IQVControl>
{
    static constexpr GUID iid = "{806C3E6D-518C-4D66-ACB4-34A9F99B0C5A}"_guid;

    // The page's stage begins. The stage object has often not started yet; either of the two may be null.
    virtual void OnStageChange(IZRDatingList* /*seats*/, IZRDatingStage*) {}
    // From here on, nothing of it moves or listens.
    virtual void OnStageLeave() {}
};

template <class Page>
using ZRDatingBasePageImpl = ComExtension<Page, ControlBase<IZRDatingBasePage>>;
