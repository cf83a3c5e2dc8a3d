#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVMenu.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Ctrl/ZREndTruthGame.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

struct ZRUserMenuHelper::Item
{
    ZRUserAction action;
    std::u16string_view textKey;
    std::function<void()> act;
    std::u16string icon = {};
    bool isEnabled = true;
};

ZRUserMenuHelper::ZRUserMenuHelper()
{
    m_actionEvents->OnActionResult = [this](IZRAction*, int32_t, uint32_t code, std::u16string_view)
    { OnError(code); };
    m_roomEvents->OnRoomManageAction = [this](IZRRoom*, ZRManageType, uint64_t uid, uint32_t code)
    {
        if (uid != m_managedUid)
            return;
        m_roomEvents.ResetEvtSrc();
        OnError(code);
    };
}

void ZRUserMenuHelper::PopupMenu(POINT screen, IQVElement* owner, const Target& target)
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto menu = Make<IQVMenu>();
    std::map<std::u16string, std::function<void()>> acts;
    std::vector<Item> items = GetItems(target);
    std::erase_if(items, [&](const Item& item)
                  { return !ZRUtil::Kernel::HasPermissionForAction(item.action, target.uid, room); });
    const bool hasIcons = std::ranges::any_of(items, [](const Item& item) { return !item.icon.empty(); });
    for (const Item& item : items)
    {
        const std::u16string name = Util::Text::FromNumber(uint32_t(item.action));
        const auto menuItem = menu->AddItem(name, KZLoadString(item.textKey));
        if (!item.icon.empty())
            menuItem->SetPicture(item.icon);
        else if (hasIcons)
            menuItem->SetStyle(u"MenuItemBesideIcons");
        menuItem->SetEnabled(item.isEnabled);
        acts[name] = item.act;
    }
    if (acts.empty())
        return;
    m_listener.On(menu, QVEvent::Click,
                  [acts = std::move(acts)](IKZData* data)
                  {
                      // A click beside the items also comes here.
                      if (const auto act = acts.find(data->GetText("name")); act != acts.end())
                          act->second();
                  });
    menu->Popup(screen, owner);
}

std::vector<ZRUserMenuHelper::Item> ZRUserMenuHelper::GetItems(const Target& target)
{
    std::vector<Item> items;
    if (target.uid == 0)
        return items;
    if (target.seat)
    {
        AddVoice(items, target);
        AddTruthGame(items, target);
    }
    const uint64_t uid = target.uid;
    items.push_back({ZRUserAction::ViewProfile, u"Menu_ViewProfile",
                     [=, this] { ZRAppUtil::ShowProfileCard(m_plugin.Lock(), uid); }});
    items.push_back({ZRUserAction::PrivateChat, u"Menu_PrivateChat", [this] {
                         ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(m_plugin.Lock()), u"PrivateChatComing");
                     }});
    items.push_back({ZRUserAction::ForbidSpeak, u"Menu_ForbidSpeak",
                     [=, this] { Manage(ZRManageType::ForbidSpeak, target); }});
    items.push_back({ZRUserAction::RemoveVip, u"Menu_OffStage",
                     [=, this] { Act(&IZRDatingProcess::GetHostAction, &IZRHostAction::RemoveVip, uid); }});
    items.push_back({ZRUserAction::RemoveWaiting, u"Menu_OffStage",
                     [=, this] { Act(&IZRDatingProcess::GetVipAction, &IZRVipAction::RemoveWaiting, uid); }});
    items.push_back({ZRUserAction::RemoveHost, u"Menu_HostOffStage",
                     [=, this]
                     {
                         Util::Log::Write(Util::Log::Failure, u"HOSTDROP",
                                          u"menuitem kickouthost request hostid: %llu", uid);
                         Act(&IZRDatingProcess::GetHostAction, &IZRHostAction::QuitHost, uid);
                     }});
    items.push_back({ZRUserAction::KickOutRoom, u"Menu_KickOut",
                     [=, this] { Manage(ZRManageType::KickOutRoom, target); }});
    return items;
}

void ZRUserMenuHelper::AddVoice(std::vector<Item>& items, const Target& target)
{
    const auto voice = target.seat->GetAudioLogic();
    if (voice && voice->IsMultiTypeStateOn(AudioState::VoiceOpen))
        items.push_back({ZRUserAction::SwitchVoice, u"Menu_CloseVoice",
                         [uid = target.uid, this]
                         { Act(&IZRDatingProcess::GetHostAction, &IZRHostAction::CloseVoiceByUid, uid); },
                         u"platformres:VipSeats/vip_mic_unlocked.svg"});
    else
        items.push_back({ZRUserAction::SwitchVoice, u"Menu_OpenVoice",
                         [target, this]
                         {
                             const auto user = target.seat->GetUser();
                             if (user && user->GetUid() == target.uid)
                                 Act(&IZRDatingProcess::GetHostAction, &IZRHostAction::OpenVoice,
                                     target.seat);
                         },
                         u"platformres:VipSeats/vip_mic_locked.svg"});
}

void ZRUserMenuHelper::AddTruthGame(std::vector<Item>& items, const Target& target)
{
    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    if (!game)
        return;
    const uint64_t uid = target.uid;
    const uint64_t nowUid = game->GetNowUid();
    const ZRTruthState state = game->GetUserState(uid);
    const ZRTruthState nowState = game->GetUserState(nowUid);
    const bool isRunning = nowState > ZRTruthState::Idle;

    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto seats = room ? room->GetDatingList() : nullptr;
    if (seats && seats->GetDatingStageNo() == ZRDatingStage::SelfIntro)
    {
        const auto show = [game](int32_t mode) { return [=] { game->SetTruthGameMode(mode); }; };
        const auto bring = [game, uid](ZRTruthOperation operation)
        {
            return [=]
            {
                game->SetTruthGameMode(ZRTruthScreenMode::Truth);
                game->AdminTruthAct(uid, operation);
            };
        };
        Item item{ZRUserAction::StartTruthGame, u"Menu_StartTruthGame", bring(ZRTruthOperation::Start)};
        if (isRunning && uid == nowUid && game->GetScreenMode() == ZRTruthScreenMode::Truth)
            item = {item.action, u"Menu_ShowDate", show(ZRTruthScreenMode::Dating)};
        else if (isRunning && uid == nowUid)
            item = {item.action, u"Menu_ShowTruthGame", show(ZRTruthScreenMode::Truth)};
        else if (state == ZRTruthState::Asking || state == ZRTruthState::Asked ||
                 (isRunning && state == ZRTruthState::Finished))
            item = {item.action, u"Menu_ShowTruthGame", bring(ZRTruthOperation::Resume)};
        item.isEnabled = nowState != ZRTruthState::Auction && nowState != ZRTruthState::AuctionLocked;
        items.push_back(std::move(item));
    }
    if (state > ZRTruthState::Idle)
        items.push_back({ZRUserAction::EndTruthGame, u"Menu_EndTruthGame",
                         [=, this] { EndTruthGame(uid, ZRAppUtil::GetMainWnd(m_plugin.Lock())); }});
}

// The result comes with the room's event OnRoomManageAction.
void ZRUserMenuHelper::Manage(ZRManageType type, const Target& target)
{
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    if (!room)
        return;
    m_managedUid = target.uid;
    m_roomEvents.SetEvtSrc(room, true);
    if (type == ZRManageType::KickOutRoom)
        room->KickOutRoom(target.uid, target.kickOutParam);
    else
        room->ForbidSpeak(target.uid);
}

template <class Action, class Who>
void ZRUserMenuHelper::Act(ComPtr<Action> (IZRDatingProcess::*get)(),
                           HRESULT (Action::*act)(Who, IZRActionEvt*), std::type_identity_t<Who> who)
{
    const auto date = ZRAppUtil::GetDatingProcess(m_plugin.Lock());
    const auto action = date ? (date->*get)() : nullptr;
    if (!action || FAILED((action->*act)(who, m_actionEvents)))
        OnError(ErrorCode::TimeOut);
}

void ZRUserMenuHelper::OnError(uint32_t code)
{
    const auto window = ZRAppUtil::GetMainWnd(m_plugin.Lock());
    if (ZRUtil::ShowAuthErrorPrompt(code, window))
        return;
    constexpr std::pair<uint32_t, std::u16string_view> texts[] = {
        {ErrorCode::TooManyMicOn, u"TooManyMicOn"},
        {ErrorCode::BankCardCheckFailed, u"BankCardCheckFailed"},
        {ErrorCode::TimeOut, u"ConnectionTimeOut"}};
    for (const auto& [known, text] : texts)
        if (known == code)
            ZRUtil::ShowPrompt(window, text);
}
