#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGameCtrl.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/Canvas.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/StandFor.h"
#include "Platform/Gui/StyleColour.h"
#include "Platform/Gui/Wait.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Ctrl/ZREndTruthGame.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/IZRTruthActGamePlugin.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

using namespace TruthActGame;
using Util::Text::FromNumber;

namespace
{
constexpr uint32_t priceStep = 10;
constexpr int32_t headSize = 80;

// The ring is open at the top, where the seconds stand.
namespace Ring
{
constexpr int32_t inset = 14;
constexpr int32_t width = 2;
constexpr double start = -70;
constexpr double sweep = 320;
constexpr uint32_t elapsed = 0xFF808080;
} // namespace Ring

bool IsOnSale(ZRTruthState state)
{
    return state == ZRTruthState::Auction || state == ZRTruthState::AuctionLocked;
}
} // namespace

ZRTruthActGameCtrl::ZRTruthActGameCtrl() : m_ticks([this](uint32_t) { OnTimer(); })
{
    m_gameEvents->OnTruthActGameCallBack = [this](IZRTruthActGameMgr* source, int32_t type)
    { OnGameEvent(source, type); };
}

HRESULT ZRTruthActGameCtrl::Create(IQVElement* parent, IKZData*)
{
    m_game = Util::Core::GetService<IZRTruthActGameMgr>();
    if (!m_game || FAILED(LoadLayout(u"platformxtml:TruthGame.xml|TruthGameScreen", parent)))
        return E_FAIL;
    On(Find(u"AddPrice"), QVEvent::Click, [this] { AddPrice(); });
    On(Find(u"BtnDone"), QVEvent::Click,
       [this] { m_game->AdminTruthAct(m_shown.uid, ZRTruthOperation::EndAuction); });
    On(Find(u"BtnEnd"), QVEvent::Click,
       [this] { EndTruthGame(m_shown.uid, ZRAppUtil::GetMainWnd(m_plugin.Lock())); });
    On(Find(u"AskGuest"), QVEvent::Click, [this] { AskGuest(); });
    m_head.SetElement(Find<IQVImage>(u"HeadImage"));
    m_ring = Find(u"HeadImageFrame");
    if (m_ring)
        OnMessageOf(m_ring, QVMsg::Paint, [this](QVMessage& message) { DrawCountDownRing(*message.paint); });

    m_gameEvents.SetEvtSrc(m_game);
    m_game->RequestBalance();
    OnGameEvent(m_game, -1);
    return S_OK;
}

void ZRTruthActGameCtrl::OnDestroy()
{
    m_gameEvents.ResetEvtSrc();
    m_ticks.Erase();
}

void ZRTruthActGameCtrl::OnHostChange()
{
    Dismiss();
    if (m_game->GetScreenMode() == ZRTruthScreenMode::Truth)
        OnGameEvent(m_game, -1);
}

void ZRTruthActGameCtrl::Dismiss()
{
    SetHidden(true);
    StopCountDown();
}

bool ZRTruthActGameCtrl::IsSelfHost() const
{
    return ZRUtil::Kernel::IsSelfHost(ZRAppUtil::GetRoom(m_plugin.Lock()));
}

// --- The game

void ZRTruthActGameCtrl::OnGameEvent(IZRTruthActGameMgr* source, int32_t type)
{
    for (const auto button : {u"BtnDone", u"BtnEnd"})
        SetShown(this, button, IsSelfHost());
    if (!ZRUtil::Kernel::GetHostUser(ZRAppUtil::GetRoom(m_plugin.Lock())))
    {
        Note(u"台上没有主持人，自动隐藏真心话");
        Dismiss();
    }
    else if (source)
        ShowGame();
    else if (type == ZRTruthScreenMode::Dating || type == ZRTruthScreenMode::Truth)
    {
        Note(type == ZRTruthScreenMode::Dating ? u"恢复相亲模式" : u"恢复真心话模式");
        // The game has gone on while the screen showed the date, so it is shown anew.
        type == ZRTruthScreenMode::Dating ? SetHidden(true) : ShowGame();
    }
}

void ZRTruthActGameCtrl::ShowGame()
{
    m_shown = m_game->GetNowUserInfo();
    StandFor(this, m_shown.uid);
    const ZRTruthState state = m_shown.state;
    EnableButtons();
    if (!m_shown.uid || !(IsOnSale(state) || IsSold(state)))
        return Dismiss();
    if (state == ZRTruthState::Auction)
        RestartCountDown();
    else
        StopCountDown();
    ShowGuestBrief();

    SetShown(this, u"SellingFrm", IsOnSale(state));
    SetShown(this, u"AskingFrm", state == ZRTruthState::Asking);
    SetShown(this, u"AskedFrm", IsSold(state) && state != ZRTruthState::Asking);
    // A guest who is sold once more still has the name of the last buyer.
    SetShown(this, u"BiddingRow", m_shown.price != 0);
    SetShown(this, u"NoBidTip", m_shown.price == 0);
    for (const auto label : {u"SellingPrice", u"PriceOfAsking"})
        SetTextOf(this, label, FromNumber(m_shown.price));
    for (const auto label : {u"BiddingUser", u"AskingUser", u"AskedUser"})
        SetTextOf(this, label, m_shown.bidderName);
    SetTextOf(this, u"question", m_shown.question);
    const bool mayAsk = m_game->HasQuesAuthOfUser(m_shown.uid).has_value();
    SetShown(this, u"AskGuest", mayAsk);
    SetShown(this, u"WaitingTip", !mayAsk);
    if (IsOnSale(state))
        Note(u"当前竞拍者%s", m_shown.bidderName);
    SetHidden(false);
}

void ZRTruthActGameCtrl::ShowGuestBrief()
{
    const ZRTruthUserInfo guest = m_game->GetUserBaseInfo(m_shown.uid);
    SetTextOf(this, u"UserName", Format(KZLoadString(u"GuestOnSeat"), m_game->GetUserSeatId(m_shown.uid)));
    m_head.SetHead(guest.gender, guest.headUrl, headSize, false);
}

void ZRTruthActGameCtrl::EnableButtons()
{
    // The guest on sale would pay for a question to himself or herself.
    const bool mayBid = m_shown.state == ZRTruthState::Auction && m_shown.uid != ZRUtil::Core::GetSelfUid();
    if (const auto button = Find(u"AddPrice"))
        button->SetEnabled(mayBid);
    if (const auto button = Find(u"BtnDone"))
    {
        StandFor(button, std::hash<std::u16string>()(m_shown.bidderName));
        button->SetEnabled(IsOnSale(m_shown.state) && m_shown.price != 0);
    }
}

void ZRTruthActGameCtrl::AddPrice()
{
    const uint64_t price = uint64_t(m_shown.price) + priceStep;
    if (const auto gifts = Util::Core::GetService<IZRGift>(); gifts && gifts->IsBalanceBelow(price))
    {
        Note(u"balance=%lu price=%llu", m_game->GetBalance(), price);
        m_game->RequestBalance();
        ZRUtil::ShowMessageBox(ZRAppUtil::GetMainWnd(m_plugin.Lock()), KZLoadString(u"TruthBalanceTooLow"),
                               KZLoadString(u"OK"), KZLoadString(u"CANCEL"));
        return;
    }
    Note(u"竞拍操作");
    m_game->AddTruthActPrice(m_shown.uid, uint32_t(price), WaitWith({Find(u"AddPrice")}));
}

void ZRTruthActGameCtrl::AskGuest()
{
    m_game->SetCurAnswerUid(m_shown.uid);
    if (const auto plugin = Query<IZRTruthActGamePlugin>(m_plugin.Lock()))
        plugin->ShowQuestions();
}

// --- The countdown

void ZRTruthActGameCtrl::RestartCountDown()
{
    m_ticks.SetInterval(1000);
    ShowSeconds(m_game->GetCountDown());
    Note(u"countdown from %llu", m_secondsLeft);
}

void ZRTruthActGameCtrl::StopCountDown()
{
    Note(u"停止倒计时");
    m_ticks.Erase();
    ShowSeconds(std::nullopt);
}

void ZRTruthActGameCtrl::ShowSeconds(std::optional<uint64_t> seconds)
{
    m_secondsLeft = seconds.value_or(0);
    SetTextOf(this, u"CountDownTime", seconds ? FromNumber(*seconds) : u"");
    SetTextOf(this, u"txt_second", seconds ? KZLoadString(u"Second") : u"");
    if (m_ring)
        m_ring->Redraw();
}

void ZRTruthActGameCtrl::OnTimer()
{
    ShowSeconds(m_game->GetCountDown());
    // A late bid may have prolonged an auction that this screen has already tried to close. The next try then
    // waits for no pause.
    if (m_secondsLeft)
        m_closingPause.Reset();
    if (m_secondsLeft || m_game->IsOperationUnderWay() || m_closingPause.Left())
        return;
    StopCountDown();
    if (!IsSelfHost())
        return;
    m_closingPause.Wait();
    Note(m_shown.price ? u"超时自动成交" : u"超时自动结束");
    m_game->AdminTruthAct(m_shown.uid, m_shown.price ? ZRTruthOperation::EndAuction : ZRTruthOperation::End);
}

void ZRTruthActGameCtrl::DrawCountDownRing(QVPaint& paint)
{
    using namespace Util::QV::DPI;
    const uint64_t total = m_game->GetCountDownTotal();
    if (!m_secondsLeft || !total)
        return;
    const POINT centre{ScaleX(m_ring->GetSize().cx) / 2, ScaleY(m_ring->GetSize().cy) / 2};
    const int32_t radius = centre.x - ScaleX(Ring::inset);
    const double elapsed = Ring::sweep * double(total - std::min(m_secondsLeft, total)) / double(total);
    const CanvasPtr canvas = paint.GetCanvas();
    // The two arcs lie side by side, because red under the grey would show at the edges.
    DrawArc(canvas, centre, radius, Ring::start + elapsed, Ring::sweep - elapsed,
            {Util::QV::StyleColour(u"accent"), ScaleX(Ring::width)});
    if (elapsed > 0)
        DrawArc(canvas, centre, radius, Ring::start, elapsed, {Ring::elapsed, ScaleX(Ring::width)});
}
