#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/Paths.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Report.h"
#include "VUdod_old/Protocol/AnimationType.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"

#include <json/json.h>

using mavu::love::AnimationPush;
using Util::Encode::EncodeUrl;

namespace
{
void PlayPeerageMovie(const AnimationPush& push)
{
    const bool isEntrance = push.type() == AnimationType::PeerageEntrance;
    if (!isEntrance && push.type() != AnimationType::PeerageUpgrade)
        return;
    const auto values = ZRUtil::Json::Parse(push.content()).value_or(Json::Value());
    const auto nick = ZRUtil::Json::GetString(values, "nick_name");
    const auto room = ZRUtil::Json::GetString(values, "room_name");
    const int32_t level = ZRUtil::Json::GetInt(values, "level").value_or(0);
    if (!nick || level < 1 || level > 7 || (!isEntrance && !room))
        return;

    const auto folder = FS::CombineQNC(FS::ConvertToPureFile(FSAlias::PlatformMisc), u"animation\\peerages");
    if (isEntrance)
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShow,
                                   Format(u"%s\\%u.swf?username=%s", folder, level, EncodeUrl(*nick)),
                                   ZRFullScreenAnimationType::PeeragesEntrance);
    else
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShow,
                                   Format(u"%s\\up_to_%u.swf?nickname=%s&roomname=%s", folder, level,
                                          EncodeUrl(*nick), EncodeUrl(*room)),
                                   ZRFullScreenAnimationType::PeeragesUpgrade);
}
} // namespace

ZRProfilePlugin::ZRProfilePlugin() { m_pushes.On(Push::Animation, PlayPeerageMovie); }

void ZRProfilePlugin::OnUninit()
{
    m_pushes.Stop();
    ZRPanelPlugin::OnUninit();
}

void ZRProfilePlugin::ShowProfileCard(uint64_t uid, bool edit)
{
    const auto room = GetRoom();
    if (!room || !uid)
        return;
    if (!m_cards)
    {
        m_cards = Make<ZRProfileDetailWndMgr>();
        m_cards->SetPlugin(this);
    }
    m_cards->Show(uid, edit);
    ZRUtil::Report::ReportInRoom(u"pv", u"user_info", room, ZRUtil::Kernel::GetUserRoomRole(uid, room));
    if (ZRUtil::Core::IsSelf(uid))
        ZRUtil::Report::ReportAction(u"personal_home_view", 0, 0, 0, u"lirio_migrate");
}
