#include "Platform/Gui/IQVButton.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/Reach.h"
#include "Tests/ZRMain_old/App/ProfileCards.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "VUdod_old/Protocol/user_adore.pb.h"

using namespace mavu::love;

namespace
{
// A host in a full room. The clock goes on while the hand is on its way, so that it has seen no more than a
// real one.
class HandTest : public FeatureTest
{
protected:
    using Names = std::vector<std::string>;

    void SetUp() override
    {
        FillRoom();
        for (uint64_t uid = 2000; uid < 5000; ++uid)
            if (Server::User* const user = roomServer.FindUser(uid))
                user->profile.set_name(NameOf(uid));
        roomServer.Get<Server::WalletFeature>().Credit(me, 100'000);
        EnterAsHost();
        Turn(5000);
        person.pause = 0;
    }

    static std::string NameOf(uint64_t uid) { return "P" + std::to_string(uid); }
    // The name that stands nearest to the element.
    static std::string NameBeside(ComPtr<IQVElement> element)
    {
        for (; element; element = element->GetParent())
            if (const auto name = element->FindByName<IQVLabel>(u"name"))
                return Util::Convert::Utf8FromWS(name->GetText());
        return "";
    }
    // The row of the list that is shown, from the top.
    ComPtr<IQVElement> Row(std::u16string_view list, size_t index = 0)
    {
        std::map<int32_t, ComPtr<IQVElement>> rows;
        for (const auto& view : Reach::Elements(*hostWindow))
            if (view->GetName() == list && IsSeen(view))
                for (const auto& row : view->GetChildren())
                    if (!row->IsHidden() && row->FindByName(u"name"))
                        rows[row->GetPos().y] = row;
        return std::next(rows.begin(), ptrdiff_t(index))->second;
    }

    // Everybody moves on by one place.
    void Stir()
    {
        const uint64_t first = serverRoom.Waiting(GENDER_MALE)[0].uid();
        serverRoom.StopWaiting(first);
        serverRoom.Wait(first, 0);
        for (const int32_t seat : {1, 5})
        {
            const uint64_t left = serverRoom.Dating().vip_users(seat).uid();
            const uint64_t right = serverRoom.Dating().vip_users(seat + 1).uid();
            serverRoom.Sit(right, seat);
            serverRoom.Sit(left, seat + 1);
        }
        Server::User& visitor = *roomServer.FindUser(4001 + m_stirs++ % 5);
        roomServer.Leave(visitor);
        room->GetVisitorMgr()->RefetchCurPage();
        Turn();
        roomServer.Enter(visitor, serverRoom);
        roomServer.Get<Server::ChatFeature>().Say(visitor, "Hello");
        Turn();
    }

    // What the person does at that point, up to the menu's item that silences somebody.
    void Act(POINT point, uint32_t button)
    {
        person.Move(point);
        person.Press(button);
        person.Release(button);
        if (const auto menu = person.GetPopup(); menu && menu->IsShown() && button == QVMessage::RightButton)
        {
            const auto silence =
                menu->FindByName(Util::Text::FromNumber(uint32_t(ZRUserAction::ForbidSpeak)));
            silence ? GuiDriver(menu).Click(silence) : void(menu->Close());
        }
        Turn();
    }
    // Those whom the room's requests and cards since the last call are about.
    Names TakeNamed()
    {
        Names named;
        for (const uint64_t uid : TakeCards())
            named.push_back(NameOf(uid));
        const auto take = [&]<class Message>(uint32_t command, uint64_t (Message::*uid)() const)
        {
            if (std::exchange(m_counts[command], server.Count(command)) != server.Count(command))
                named.push_back(NameOf((server.Asked<Message>(command).*uid)()));
        };
        take(Command::AddVip, &EditVipReq::uid);
        take(Command::ForbidSpeak, &AdminOperationReq::uid);
        take(Command::SetMicStatus, &SetMicStatusReq::uid);
        take(Command::AddUserAdore, &AddUserAdoreReq::to_uid);
        return named;
    }

private:
    std::map<uint32_t, size_t> m_counts;
    uint64_t m_stirs = 0;
};
} // namespace

TEST_F(HandTest, WhatIsSentIsAboutWhomItSawWhenItSetOut)
{
    constexpr uint32_t left = QVMessage::LeftButton, right = QVMessage::RightButton;
    const auto inQueue = [this](std::u16string_view name) { return Row(u"WaitingUsers")->FindByName(name); };
    const auto onSeat = [this](std::u16string_view name) { return Find(u"seat_1_0")->FindByName(name); };
    const auto inAudience = [this](std::u16string_view name)
    { return Row(u"VisitorListView", 5)->FindByName(name); }; // below those with a role
    const auto inBrief = [this](std::u16string_view name)
    {
        person.Move(Find(u"RoomID"));
        Turn(1000);
        person.Move(Find(u"seat_1_0")->FindByName(u"head"));
        Turn(1000);
        return Find(u"UserBriefCtrl")->FindByName(name);
    };
    const struct
    {
        const char* what;
        std::u16string_view tab;
        std::function<ComPtr<IQVElement>()> find;
        uint32_t button;
    } places[] = {
        {"brings up", u"TB_Male", [&] { return inQueue(u"UptoVip"); }, left},
        {"card of one who waits", u"TB_Male", [&] { return inQueue(u"head"); }, left},
        {"menu of one who waits", u"TB_Male", [&] { return inQueue(u"name"); }, right},
        {"menu of a guest", u"TB_Male", [&] { return onSeat(u"head"); }, right},
        {"voice of a guest", u"TB_Male", [&] { return onSeat(u"micLocker"); }, left},
        {"card from the panel", u"TB_Male", [&] { return inBrief(u"head"); }, left},
        {"menu from the panel", u"TB_Male", [&] { return inBrief(u"head"); }, right},
        {"super like", u"TB_Male", [&] { return inBrief(u"payAdoreBtn"); }, left},
        {"card of a visitor", u"TB_VisitorList", [&] { return inAudience(u"head"); }, left},
        {"menu of a visitor", u"TB_VisitorList", [&] { return inAudience(u"name"); }, right},
    };
    for (const auto& [what, tab, find, button] : places)
    {
        SCOPED_TRACE(what);
        person.Click(tab);
        Turn(1000);
        for (const int stirs : {0, 1, 3})
        {
            const auto element = find();
            const std::string seen = NameBeside(element);
            const RECT place = element->GetRectInWindow();
            const POINT point{(place.left + place.right) / 2, (place.top + place.bottom) / 2};
            TakeNamed();
            boxAnswers = {{MessageBoxResult::FirstButton}};
            for (int stir = 0; stir < stirs; ++stir)
                Stir(), Turn(50);
            Act(point, button);
            const Names named = TakeNamed();
            if (stirs == 0 || !named.empty())
            {
                EXPECT_EQ(named, Names{seen}) << "after " << stirs << " moves";
            }
            TakeBoxes();
            Turn(2000);
        }
    }
}

TEST_F(HandTest, LosesNoClickOnWhatStandsStill)
{
    constexpr uint64_t ordinary = 450;
    QVListener listener;
    size_t tried = 0;
    for (const auto tab : {u"TB_Chat", u"TB_VisitorList", u"TB_Female"})
    {
        person.Click(tab);
        Turn(5000);
        for (const auto& element : Reach::Elements(*hostWindow))
        {
            const auto point = Reach::PointOf(*element);
            if (!point || !Query<IQVButton>(element))
                continue;
            int heard = 0;
            listener.OnMessage(element, QVMsg::LeftClick,
                               [&](QVMessage& click)
                               {
                                   ++heard;
                                   click.handled = true; // or the room would change
                               });
            for (int click = 1; click <= 4; ++click)
            {
                // News of others changes nothing here.
                Turn(ordinary - 100);
                serverRoom.SetVoice(2008, click % 2);
                roomServer.Get<Server::ChatFeature>().Say(*roomServer.FindUser(4001), "Hello");
                Turn(100);
                person.Move(*point);
                person.Press();
                person.Release();
                EXPECT_EQ(heard, click) << Reach::PathOf(*element);
            }
            listener.LeaveAll();
            ++tried;
        }
    }
    EXPECT_GT(tried, 50u);
}

TEST_F(HandTest, BringsUpOneGuestAfterTheOther)
{
    roomServer.settings.answerTime = 100;
    for (int32_t seat = 1; seat <= 8; ++seat)
        serverRoom.StandUp(serverRoom.Dating().vip_users(seat).uid());
    for (const uint64_t uid : {4001, 4003})
        serverRoom.Wait(uid, 0);
    person.Click(u"TB_Male");
    Turn(1000);
    const POINT top = *Reach::PointOf(*Row(u"WaitingUsers")->FindByName(u"UptoVip"));
    for (int32_t guests = 1; guests <= 4; ++guests)
    {
        Act(top, QVMessage::LeftButton);
        Turn(480);
        EXPECT_EQ(std::ranges::count_if(serverRoom.Dating().vip_users(),
                                        [](const VipUser& seat) { return seat.seat_no() && seat.uid(); }),
                  guests);
    }
}
