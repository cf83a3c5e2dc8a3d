#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"

struct IZRDatingStage;

// What the dating screen shows during one stage. The screen shows and hides the page, never the page itself,
// and the page is hidden when these functions are called.
struct IZRDatingBasePage : ComExtension<IZRDatingBasePage, IQVControl>
{
    static constexpr GUID iid = "{806C3E6D-518C-4D66-ACB4-34A9F99B0C5A}"_guid;

    // The page's stage begins. The stage object has often not started yet; either of the two may be null.
    virtual void OnStageChange(IZRDatingList* /*seats*/, IZRDatingStage*) {}
    // The page's stage is over: nothing on the page moves or listens any more.
    virtual void OnStageLeave() {}
};

template <class Page>
using ZRDatingBasePageImpl = ComExtension<Page, ControlBase<IZRDatingBasePage>>;
