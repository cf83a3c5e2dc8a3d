#pragma once

#include "VUdod/Base/Util/Pushes.h"
#include "ZRMain_old/App/Include/IZRProfilePlugin.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfileCtrl.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfileDetailWndMgr.h"
#include "ZRMain_old/App/Plugin/ZRPanelPlugin.h"

// The signed-in user's panel in the left column of the room window, the door to everybody's profile card, and
// the movies with which peers enter and rise.
class ZRProfilePlugin : public ZRPanelPlugin<ZRProfileCtrl, ZRRegion::Profile, IZRProfilePlugin>
{
public:
    static constexpr GUID clsid = "{B52D2D03-12A0-40A3-BE49-823678E77090}"_guid;

    ZRProfilePlugin();

    void ShowProfileCard(uint64_t uid, bool edit) override;

private:
    void OnUninit() override;

    ComPtr<ZRProfileDetailWndMgr> m_cards; // from the first card on
    ZRPushes m_pushes;
};
