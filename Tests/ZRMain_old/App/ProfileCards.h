#pragma once

#include "Tests/Fixtures/OpenWindows.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailWnd.h"

// Closes all profile cards. Returns whose cards they were, the oldest first.
inline std::vector<uint64_t> TakeCards()
{
    std::vector<uint64_t> uids;
    while (const auto card = FindWindow(u"ProfileDetailWnd"))
    {
        uids.push_back(dynamic_cast<ZRProfileDetailWnd&>(*card).GetUser()->GetUid());
        card->Destroy();
    }
    return uids;
}
