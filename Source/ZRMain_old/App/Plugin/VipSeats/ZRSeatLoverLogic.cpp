#include "ZRMain_old/App/Plugin/VipSeats/ZRSeatLoverLogic.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVTipWin.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Report.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
void Show(IQVElement* control, std::u16string_view name, bool show)
{
    if (const auto element = control->FindByName(name))
        element->SetHidden(!show);
}
} // namespace

ZRSeatLoverLogic::ZRSeatLoverLogic()
{
    m_seatEvents->OnUserChange = [this](IZRSeat*, IZRUser*)
    {
        Show(m_control, u"addfriend", false);
        Update();
    };
    m_processEvents->OnDatingStageChange = [this](IZRDatingProcess*, ZRDatingStage, IZRDatingStage* stage)
    { FollowStage(stage); };
    m_processEvents->OnSelfVipSeatChange = [this](IZRSeat*, IZRSeat*) { Update(); };
    m_choosingEvents->OnLoverChoiceChange = [this](IZRSeat*, bool) { Update(); };
    m_choosingEvents->OnSelfChoiceChange = [this](IZRSeat*, IZRSeat*) { Update(); };
    m_resultEvents->OnLoverChoiceChange = [this](IZRSeat*, IZRSeat*, bool) { Update(); };
}

void ZRSeatLoverLogic::Init(IQVElement* control, IZRPlugin* plugin, IZRSeat* seat)
{
    m_control = control;
    m_plugin = plugin;
    m_seat = seat;
    if (const auto button = control->FindByName(u"chooseLover"))
        m_listener.On(button, QVEvent::Click, [this] { ChooseLover(); });
    if (const auto button = control->FindByName(u"addfriend"))
        m_listener.On(button, QVEvent::Click, [this] { AddFriend(); });

    const auto process = ZRAppUtil::GetDatingProcess(plugin);
    m_seatEvents.SetEvtSrc(seat);
    m_processEvents.SetEvtSrc(process);
    FollowStage(process ? process->GetDatingStage() : nullptr);
}

void ZRSeatLoverLogic::FollowStage(IZRDatingStage* stage)
{
    m_choosing = Query<IZRStageChooseLover>(stage);
    m_result = Query<IZRStageShowResult>(stage);
    m_choosingEvents.SetEvtSrc(m_choosing, true);
    m_resultEvents.SetEvtSrc(m_result, true);
    if (!m_result)
        Show(m_control, u"addfriend", false);
    Update();
}

void ZRSeatLoverLogic::Update()
{
    const auto ownSeat = ZRUtil::Kernel::GetSelfSeat(ZRAppUtil::GetRoom(m_plugin.Lock()));
    // While they choose, guests see themselves and the other row.
    const bool isRival =
        m_choosing && ownSeat && ownSeat != m_seat && ownSeat->GetSeatType() == m_seat->GetSeatType();
    m_control->SetHidden(isRival);
    ShowMark(ownSeat);
    ShowChoice(ownSeat);
    OfferFriendship(ownSeat);
}

// The audience sees who has chosen; in the end, everybody sees whom.
void ZRSeatLoverLogic::ShowMark(bool isGuest)
{
    const auto mark = m_control->FindByName<IQVImage>(u"lover");
    if (!mark)
        return;
    const auto lover = m_result ? m_result->GetLoverSeat(m_seat).first : nullptr;
    const bool isShown = m_seat->GetUser() && (lover || (m_choosing && !isGuest));
    mark->SetHidden(!isShown);
    if (!isShown)
        return;
    mark->SetPicture(m_seat->GetSeatType() == ZRSeatType::Male
                         ? u"platformres:VipSeats/show_result_male.svg"
                         : u"platformres:VipSeats/show_result_female.svg");
    const bool hasChosen = !lover && m_choosing->HasChoice(m_seat);
    Show(mark, u"hasChosen", hasChosen);
    if (const auto label = mark->FindByName<IQVLabel>(u"loverSeatNo"))
        label->SetText(lover ? Util::Text::FromNumber(lover->GetId()) : hasChosen ? u"" : u"?");
}

void ZRSeatLoverLogic::ShowChoice(IZRSeat* ownSeat)
{
    const bool canChoose =
        m_choosing && ownSeat && ownSeat->GetSeatType() != m_seat->GetSeatType() && m_seat->GetUser();
    Show(m_control, u"choseLoverMask", canChoose);
    Show(m_control, u"chooseLover", canChoose);
    if (const auto button = m_control->FindByName<IQVButton>(u"chooseLover"); button && canChoose)
        button->SetPicture(m_choosing->GetSelfChoice() == m_seat ? u"platformres:VipSeats/lover.svg"
                                                                 : u"platformres:VipSeats/not_lover.svg");
}

// If the signed-in user and this guest have chosen each other, offers to add the guest as a contact. The
// offer stays until the stage is over.
void ZRSeatLoverLogic::OfferFriendship(IZRSeat* ownSeat)
{
    const auto [lover, isPair] =
        m_result ? m_result->GetLoverSeat(ownSeat) : std::pair(ComPtr<IZRSeat>(), false);
    const auto button = m_control->FindByName(u"addfriend");
    if (!isPair || lover != m_seat || !button || !button->IsHidden())
        return;
    button->SetHidden(false);
    if (ZRUtil::Core::IsFirstTime(u"AddFriend", "tip"))
        Make<IQVTipWin>()->ShowAt(button, KZLoadString(u"AddFriendTip"));
}

void ZRSeatLoverLogic::ChooseLover()
{
    const auto process = ZRAppUtil::GetDatingProcess(m_plugin.Lock());
    const auto user = m_seat->GetUser();
    if (process && user && m_choosing && m_choosing->GetSelfChoice() != m_seat)
        process->GetVipAction()->ChooseLover(user->GetUid(), nullptr);
}

void ZRSeatLoverLogic::AddFriend()
{
    const auto user = m_seat->GetUser();
    if (!user)
        return;
    m_addFriend.AddFriend(user->GetUid());
    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    ZRUtil::Report::ReportInRoom(u"click", u"add_friend", room,
                                 ZRUtil::Kernel::GetUserRoomRole(ZRUtil::Core::GetSelfUid(), room));
}
