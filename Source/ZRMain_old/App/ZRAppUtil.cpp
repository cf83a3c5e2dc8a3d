#include "ZRMain_old/App/ZRAppUtil.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/Text.h"
#include "Platform/Windows/Shell.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Shell.h"
#include "VUdod/Base/Util/Text.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "ZRMain_old/App/Include/IZRDatingProcess.h"
#include "ZRMain_old/App/Include/IZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Include/IZRProfilePlugin.h"
#include "ZRMain_old/App/Include/IZRVipSeatsPlugin.h"

namespace
{
ComPtr<IZRPluginCenter> GetCenter(IZRPlugin* plugin) { return plugin ? plugin->GetPluginCenter() : nullptr; }
} // namespace

ComPtr<IZRRoom> ZRAppUtil::GetRoom(IZRPlugin* plugin) { return plugin ? plugin->GetRoom() : nullptr; }

uint64_t ZRAppUtil::GetRoomId(IZRPlugin* plugin)
{
    const auto room = GetRoom(plugin);
    return room ? room->GetId() : 0;
}

ComPtr<IZRMainWnd> ZRAppUtil::GetMainWnd(IZRPlugin* plugin)
{
    const auto center = GetCenter(plugin);
    return center ? center->GetMainWnd() : nullptr;
}

ComPtr<IQVWin> ZRAppUtil::GetMainWndParentHwnd(IZRPlugin* plugin)
{
    const auto window = GetMainWnd(plugin);
    return window ? Query<IQVWin>(window->GetParent()) : nullptr;
}

ComPtr<IQVElement> ZRAppUtil::GetMainFrame(IQVElement* element)
{
    const auto window = element ? element->GetOwnerWin() : nullptr;
    return window ? window->FindByName(u"MainFrame") : nullptr;
}

ComPtr<IZRPlugin> ZRAppUtil::GetPlugin(IZRPlugin* plugin, ZRPluginKey key)
{
    const auto center = GetCenter(plugin);
    return center ? center->GetPlugin(key) : nullptr;
}

ComPtr<IZRDatingProcess> ZRAppUtil::GetDatingProcess(IZRPlugin* plugin)
{
    const auto seats = GetPlugin<IZRVipSeatsPlugin>(plugin, ZRPluginKey::VipSeats);
    return seats ? seats->GetDatingProcess() : nullptr;
}

ComPtr<IZRFirstChargeMgr> ZRAppUtil::GetPlugin13Object(IZRPlugin* plugin)
{
    const auto offer = GetPlugin<IZRFirstChargeGiftPlugin>(plugin, ZRPluginKey::FirstChargeGift);
    return offer ? offer->GetFirstChargeMgr() : nullptr;
}

void ZRAppUtil::ShowProfileCard(IZRPlugin* plugin, uint64_t uid)
{
    if (const auto profiles = GetPlugin<IZRProfilePlugin>(plugin, ZRPluginKey::Profile))
        profiles->ShowProfileCard(uid, false);
}

std::u16string ZRAppUtil::GetRoomIdText(IZRPlugin* plugin)
{
    const auto room = GetRoom(plugin);
    return room ? Util::Text::FromNumber(room->GetId()) : std::u16string();
}

std::u16string ZRAppUtil::GetHostUidText(IZRPlugin* plugin)
{
    const auto host = ZRUtil::Kernel::GetHostUser(GetRoom(plugin));
    return host ? Util::Text::FromNumber(host->GetUid()) : std::u16string();
}

bool ZRAppUtil::IsMigratedToFlick(uint64_t uid)
{
    const auto users = Util::Core::GetService<IZRUserMgr>();
    return users && users->IsMigratedToFlick(uid);
}

std::u16string ZRAppUtil::AppendSelfParams(std::u16string_view url)
{
    const auto self = ZRUtil::Kernel::GetSelfUser();
    const bool hasQuery = url.find(u'?') != std::u16string_view::npos;
    return Format(u"%s%suid=%llu&gender=%d&fromid=%u", url, hasQuery ? u"&" : u"?", self ? self->GetUid() : 0,
                  self ? self->GetGender() : 0, ZRUtil::Core::GetFromId());
}

std::u16string ZRAppUtil::AppendUserParams(std::u16string_view url, IZRPlugin* plugin)
{
    return Format(u"%s&hostUid=%s&roomId=%s", AppendSelfParams(url), GetHostUidText(plugin),
                  GetRoomIdText(plugin));
}

bool ZRAppUtil::OpenAppLink(std::u16string_view link)
{
    if (!link.starts_with(u"corvane://"))
        return false;
    if (ZRUtil::Shell::IsLinkModeShellExecute())
        return ShellExecuteW(link);

    const auto values = ZRUtil::Url::ParseQuery(link.substr(link.find(u'?') + 1));
    const auto number = [&]<class T>(const char16_t* key, T)
    {
        const auto found = values.find(key);
        return found == values.end() ? std::nullopt : Util::Text::ToNumber<T>(found->second);
    };
    const auto roomId = number(u"roomId", uint32_t());
    if (!roomId)
        return false;
    ZRUtil::Shell::OpenRoom(*roomId, number(u"channelid", int32_t()).value_or(-1),
                            number(u"fromid", int32_t()).value_or(-1));
    return true;
}
