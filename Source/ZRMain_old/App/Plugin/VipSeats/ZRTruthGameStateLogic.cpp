#include "ZRMain_old/App/Plugin/VipSeats/ZRTruthGameStateLogic.h"

#include "Platform/Gui/Layout.h"
#include "Platform/Gui/StandFor.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Include/IZRTruthActGamePlugin.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
constexpr POINT askButtonOffset{23, 3}; // from the icon
}

ZRTruthGameStateLogic::ZRTruthGameStateLogic(Place place) : m_place(place)
{
    m_seatEvents->OnUserChange = [this](IZRSeat*, IZRUser*) { RefreshIcon(); };
    m_gameEvents->OnTruthActGameCallBack = [this](IZRTruthActGameMgr* source, int32_t)
    {
        if (source)
            RefreshIcon();
    };
}

ZRTruthGameStateLogic::~ZRTruthGameStateLogic() { ShowAskButton(false); }

void ZRTruthGameStateLogic::Init(IQVElement* control, IZRPlugin* plugin, IZRSeat* seat)
{
    m_control = control;
    m_plugin = plugin;
    m_seat = seat;
    m_icon = control->FindByName<IQVButton>(u"truthGameState");
    if (!m_icon)
        return;
    m_listener.On(m_icon, QVEvent::Click, [this] { OnGameIconClick(); });
    m_listener.OnDestroyed(m_icon, [this] { ShowAskButton(false); });
    m_seatEvents.SetEvtSrc(seat, true);
    m_gameEvents.SetEvtSrc(Util::Core::GetService<IZRTruthActGameMgr>());
    RefreshIcon();
}

uint64_t ZRTruthGameStateLogic::GetUid() const
{
    const auto user = m_seat->GetUser();
    return user ? user->GetUid() : 0;
}

void ZRTruthGameStateLogic::RefreshIcon()
{
    const uint64_t uid = m_icon->IsDestroyed() ? 0 : GetUid();
    const auto game = uid ? Util::Core::GetService<IZRTruthActGameMgr>() : nullptr;
    const bool isSold = game && IsSold(game->GetUserState(uid));
    m_icon->SetHidden(!isSold);
    ShowAskButton(isSold && game->HasQuesAuthOfUser(uid));
    if (m_askButton)
        StandFor(m_askButton, uid);
}

void ZRTruthGameStateLogic::ShowAskButton(bool show)
{
    if (!show && m_askButton)
        std::exchange(m_askButton, nullptr)->Destroy();
    if (!show || m_askButton)
        return;
    const auto plugin = m_plugin.Lock();
    const auto center = plugin ? plugin->GetPluginCenter() : nullptr;
    // In the brief panel, the button needs the panel as its parent, because the panel covers the seat.
    const ComPtr<IQVElement> panel = m_place == BriefPanel ? m_control
                                     : center              ? center->GetRegion(ZRRegion::MiddlePanel)
                                                           : nullptr;
    m_askButton =
        panel ? Util::QV::CreateElementByXtml(u"platformxtml:TruthGame.xml|BtnAsk", panel) : nullptr;
    if (!m_askButton)
        return;
    m_listener.On(m_askButton, QVEvent::Click, [this] { OnGameIconClick(); });
    // The control and all that is around it move one after the other, and the button follows.
    for (ComPtr<IQVElement> moved = m_control; moved; moved = moved->GetParent())
        m_listener.OnMessage(moved, QVMsg::Sized, [this](QVMessage&) { PlaceAskButton(); });
    PlaceAskButton();
}

void ZRTruthGameStateLogic::PlaceAskButton()
{
    const auto panel = m_askButton ? m_askButton->GetParent() : nullptr;
    if (!panel)
        return;
    const RECT icon = m_icon->GetRectInWindow();
    const RECT around = panel->GetRectInWindow();
    m_askButton->SetPos(icon.left - around.left + askButtonOffset.x,
                        icon.top - around.top + askButtonOffset.y);
}

void ZRTruthGameStateLogic::OnGameIconClick()
{
    if (const auto game = Util::Core::GetService<IZRTruthActGameMgr>())
        game->SetCurAnswerUid(GetUid());
    // The game's plugin is looked up only now, because it is built after the seats.
    if (const auto plugin =
            ZRAppUtil::GetPlugin<IZRTruthActGamePlugin>(m_plugin.Lock(), ZRPluginKey::TruthActGame))
        plugin->ShowQuestions();
}
