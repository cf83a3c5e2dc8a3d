#include "Tests/ZRMain_old/App/Plugin/Chat/ChatTest.h"

#include "Platform/Gui/IQVListView.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/System.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Notice/NoticeFeature.h"
#include "Server/Features/Profile/ProfileFeature.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/CtrlClick.h"
#include "Tests/Server/TestClient.h"
#include "Tests/ZRMain_old/App/ProfileCards.h"
#include "ZRMain_old/App/Include/IZRChatPlugin.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/ZRPrivateMessageCtrl.h"

using namespace mavu::love;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace
{
// "MIF|hello|face 4" for each message since the last time.
std::vector<std::string> Heard(TestClient& client, uint64_t sender)
{
    std::vector<std::string> heard;
    for (const auto& body : client.TakeRaw(RoomChat::Said))
        if (const RoomChat::Message message = RoomChat::Read(*body).value(); message.sender == sender)
        {
            EXPECT_EQ(message.elements.at(0), RoomChat::Line(0, 0, u"Self", u"").elements[0]);
            std::string& all = heard.emplace_back("MIF");
            for (const RoomChat::Element& element : std::span(message.elements).subspan(1))
                all += element.type == RoomChat::Element::Face
                           ? "|face " + std::to_string(element.face)
                           : "|" + Util::Convert::Utf8FromWS(element.text);
        }
    return heard;
}

class TypingTest : public ChatTest
{
protected:
    TypingTest() { Open(), person.Click(input); }

    void Send(std::u16string_view text) { person.Type(text), person.Key(enter), Turn(0); }
    ComPtr<IQVWin> Picker() { return Shown(u"FaceSelWnd"); }
    void Pick(int32_t cell, bool withCtrl = false)
    {
        GuiDriver atPicker(Picker());
        atPicker.Move(AtFace(cell));
        Turn(reactionTime); // to see it
        withCtrl ? CtrlClick(*Picker(), AtFace(cell)) : (atPicker.Press(), atPicker.Release());
        Turn(0);
    }
    // The rows of the list, from the top.
    std::vector<ComPtr<IQVElement>> Candidates()
    {
        const auto list = Find<IQVListView>(u"AtPeerListView");
        std::vector<ComPtr<IQVElement>> frames;
        for (int32_t row = 0; IsSeen(list) && row < list->GetItemCount(); ++row)
            frames.push_back(list->GetItemFrame(row));
        return frames;
    }
    bool IsTooLong() { return IsSeen(Find(u"TooLongMsgFrame")); }
};

class ChatLookTest : public testing::WithParamInterface<int32_t>, public ChatTest
{
protected:
    ChatLookTest() : ChatTest({.percent = GetParam()}) {}
};
INSTANTIATE_TEST_SUITE_P(At, ChatLookTest, bothDensities);
} // namespace

TEST_F(TypingTest, AnEveningOfChatting)
{
    roomServer.AddUser(5001, "小雨", GENDER_FEMALE);
    TestClient other(roomServer, 5001);
    other.Enter(serverRoom);
    const auto pause = [&](int32_t seconds)
    {
        for (; seconds > 0; --seconds)
            Turn(1000), roomServer.Hear(*roomServer.FindUser(5001), serverRoom.Id());
    };

    // Types and composes
    const auto send = Find(u"send");
    EXPECT_FALSE(send->IsEnabled());
    person.Key(enter);
    person.Type(u"hi ");
    person.Compose(u"nihao");
    person.Key(enter);
    EXPECT_THAT(Heard(other, self), IsEmpty()) << "not while it is empty, nor while composing";
    person.Commit(u"你好");
    EXPECT_TRUE(send->IsEnabled());
    person.Key(enter);
    EXPECT_THAT(Rows(), ElementsAre("Self:", "hi 你好")) << "at once";
    EXPECT_FALSE(send->IsEnabled());
    pause(5);
    EXPECT_THAT(Rows(), ElementsAre("Self:", "hi 你好")) << "and once";

    // Picks faces, and mentions in the middle of it
    person.Click(u"selectface");
    Pick(4);
    Pick(83);
    person.Type(u"ok");
    person.Key(escape);
    person.Key(left), person.Key(left);
    person.Type(u"@雨");
    ASSERT_EQ(Candidates().size(), 1u);
    person.Click(Candidates()[0]);
    EXPECT_THAT(Candidates(), IsEmpty());
    EXPECT_EQ(input->GetLength(), 5);
    person.Click(send);
    EXPECT_TRUE(input->HasFocus());
    EXPECT_THAT(Heard(other, self), ElementsAre("MIF|hi 你好", "MIF|face 4|face 83|@小雨 |ok"));
    pause(5);

    // Copies that line, and sends it again
    AddPrompts();
    Say(*roomServer.FindUser(5001), "看{1}这个");
    person.GetPixel({});
    Turn(reactionTime); // to see it
    person.Move(AtFoot(200, 12)), person.Press(), person.Move(AtFoot(4, 12)), person.Release();
    person.Key('C', ctrl);
    person.Click(input);
    person.Key('V', ctrl);
    person.Key(enter);
    EXPECT_THAT(Heard(other, self), ElementsAre("MIF|看|face 1|这个"));
    pause(5);

    // Floods
    Send(u"1"), pause(1), Send(u"2"), pause(3), Send(u"3");
    EXPECT_THAT(LastRows(2), ElementsAre("3", "你说得太快了，请30秒后再发"));
    pause(6);
    Send(u"4");
    person.Type(u"5");
    EXPECT_EQ(input->GetText(), u"45") << "it is kept, and the next key adds to it";
    pause(23), Turn(999), Send(u"");
    EXPECT_THAT(LastRows(2), ElementsAre("你说得太快了，请24秒后再发", "你说得太快了，请1秒后再发"));
    Turn(1), Send(u""), pause(1), Send(u"6"), pause(4), Send(u"7");
    EXPECT_THAT(LastRows(1), ElementsAre("7")) << "five seconds are not within five seconds";
    EXPECT_THAT(Heard(other, self), ElementsAre("MIF|1", "MIF|2", "MIF|3", "MIF|45", "MIF|6", "MIF|7"));
    pause(5);

    // Is muted
    serverRoom.Silence(self, 15'000);
    person.Commit(u"一二😀四"), Send(u"");
    EXPECT_THAT(LastRows(2), ElementsAre("一二😀四", "“一二😀…”没有发出：你已被禁言"));
    EXPECT_EQ(input->GetText(), u"一二😀四") << "it comes back";
    pause(5), input->SetText(u"一二三");
    person.Key(enter), person.Type(u"x"), Turn(0);
    EXPECT_THAT(LastRows(1), ElementsAre("“一二三”没有发出：你已被禁言"));
    EXPECT_EQ(input->GetText(), u"x") << "but not into what is written since";
    pause(5), input->SetText({}), input->InsertSysFace(0), Send(u"");
    EXPECT_THAT(LastRows(1), ElementsAre("消息没有发出：你已被禁言"));
    pause(4), Send(u"@雨"), Send(u"ok");
    EXPECT_THAT(LastRows(1), ElementsAre("“@小雨…”没有发出：你已被禁言"));
    pause(1), Send(u"");
    EXPECT_THAT(Heard(other, self), ElementsAre("MIF|face 0|@小雨 |ok"));
    pause(5);

    // Loses the connection
    server.Refuse();
    Send(u"anybody?");
    EXPECT_THAT(LastRows(1), ElementsAre("“any…”没有发出：网络连接失败"));
    server.Refuse(false);
    pause(5), Send(u"back");
    EXPECT_THAT(Heard(other, self), ElementsAre("MIF|back"));

    // Scrolls up while others talk
    Server::User& peer = Bring(Ennoble(Invent("国王"), 7));
    const auto banner = Find(u"PeeragesChatCtrl");
    const auto placeOfBanner = [&] { return person.GetPixel({}), banner->GetPos().y; };
    AddPrompts(3);
    person.Wheel(view, 2);
    const int32_t place = placeOfBanner();
    for (int32_t line = 0; line < 10; ++line)
        Say(peer, "还在吗");
    EXPECT_EQ(placeOfBanner(), place);
    EXPECT_TRUE(IsSeen(banner));
    Send(u"me too");
    placeOfBanner();
    EXPECT_FALSE(IsSeen(banner)) << "the view stays where the own message is not in sight";
    AddPrompts(150);
    const Texts rows = Rows();
    EXPECT_EQ(rows.size(), 100u);
    EXPECT_EQ(rows.front(), "51");
    EXPECT_TRUE(banner->IsDestroyed());
}

TEST_F(TypingTest, SaysForASecondThatItIsTooLong)
{
    person.Type(std::u16string(19, u'a'));
    person.Commit(u"好");
    person.Key(left), person.Key(16), person.Key('C', ctrl);
    EXPECT_FALSE(IsTooLong()) << "it is full, but nothing more was typed";
    person.Type(u"b");
    Turn(999);
    EXPECT_TRUE(IsTooLong());
    Turn(1);
    EXPECT_FALSE(IsTooLong());
    EXPECT_EQ(input->GetText(), std::u16string(19, u'a') + u"好");

    input->SetText(std::u16string(18, u'a'));
    person.Commit(u"太长了");
    EXPECT_TRUE(IsTooLong());
    EXPECT_EQ(input->GetLength(), 20);
    Turn(1000);

    input->SetText(std::u16string(18, u'a'));
    person.Click(u"selectface");
    Pick(0);
    EXPECT_FALSE(IsTooLong());
    Pick(0), Pick(0);
    EXPECT_TRUE(IsTooLong());
    EXPECT_EQ(input->GetLength(), 20);
}

TEST_F(TypingTest, ThePickerStaysForMoreAndOutlastsOneClickAfterCtrl)
{
    EXPECT_THAT(person.GetOwned(), testing::Not(testing::Contains(testing::ResultOf(
                                       [](auto& owned) { return owned->GetName(); }, u"FaceSelWnd"))));
    const auto clickElsewhere = [&] { person.Click(u"TB_Chat"), Turn(0); };
    person.Click(u"selectface");
    GuiDriver atPicker(Picker());
    atPicker.Move(AtFace(1));
    Turn(500);
    EXPECT_EQ(atPicker.GetTooltip(), u"大笑");
    atPicker.Move(AtFace(83));
    Turn(0);
    EXPECT_EQ(atPicker.GetTooltip(), u"兔子");
    const POINT corner{3 + 11 * 29, 3 + 6 * 29};
    EXPECT_EQ(atPicker.GetPixel(corner), 0xFF007BCAu);
    atPicker.Move(POINT{1, 1}), atPicker.Press(), atPicker.Release();
    EXPECT_EQ(atPicker.GetPixel(corner), 0xFFF0F0F0u);
    EXPECT_EQ(input->GetLength(), 0) << "the edge is no face";

    view->SetFocus();
    Pick(2);
    EXPECT_TRUE(input->HasFocus());
    ASSERT_TRUE(Picker());
    clickElsewhere();
    EXPECT_FALSE(Picker());

    person.Click(u"selectface");
    Pick(3, true);
    clickElsewhere();
    EXPECT_TRUE(Picker());
    clickElsewhere();
    EXPECT_FALSE(Picker());

    // A slow desktop reports that the focus has gone back only when the pointer has left the picker.
    person.Click(u"selectface");
    Pick(3, true);
    person.Move(input);
    const auto answer = Make<IKZData>();
    Picker()->Fire(QVEvent::PopupHiding, answer);
    EXPECT_TRUE(answer->GetNumber<int32_t>("bCancelHide"));
    clickElsewhere();
    EXPECT_TRUE(Picker()) << "that was not the one click";
    clickElsewhere();

    // Whichever window has the keys, and wherever the pointer is
    for (GuiDriver* const keys : {&person, &atPicker})
    {
        person.Click(u"selectface");
        Pick(5, true);
        keys->Key(escape);
        EXPECT_FALSE(Picker());
    }
    EXPECT_EQ(input->GetLength(), 5);
}

TEST_F(TypingTest, FindsTheKeyAfterAnAtSign)
{
    constexpr struct
    {
        std::u16string_view text;
        int32_t start, end;
        const char16_t* key;
        int32_t position = 0;
    } cases[] = {{u"a@bc", 4, 4, u"bc", 1}, {u"a@bc", 3, 3, u"b", 1},    {u"@a@b", 4, 4, u"b", 2},
                 {u"a@", 2, 2, u"", 1},     {u"a@b c", 1, 1, u"b c", 1}, {u"@a b", 4, 4, nullptr},
                 {u"@ab", 0, 0, nullptr},   {u"@ab", 2, 3, nullptr},     {u"ab", 2, 2, nullptr}};
    for (const auto& [text, start, end, key, position] : cases)
    {
        SCOPED_TRACE(Util::Convert::Utf8FromWS(text) + " at " + std::to_string(start));
        input->SetText(text);
        input->SetSel(start, end);
        const auto found = input->GetMentionKey();
        ASSERT_EQ(found.has_value(), key != nullptr);
        EXPECT_TRUE(!found || (found->key == key && found->position == position));
    }
    input->SetText(u"@a");
    input->SetSel(-1, -1);
    input->InsertSysFace(0);
    EXPECT_FALSE(input->GetMentionKey()) << "a face ends it";
    person.Type(u"@b");
    EXPECT_EQ(input->GetMentionKey()->position, 3);
}

TEST_F(TypingTest, TheListOfCandidatesGrowsAsFarAsThereIsRoom)
{
    for (int32_t number = 10; number < 40; ++number)
        Bring("Sel" + std::to_string(number));
    const auto frame = Find(u"atPeerListFrame");
    const auto nameIn = [](IQVElement* row) { return row->FindByName<IQVLabel>(u"name")->GetText(); };
    person.Type(u"@");
    EXPECT_FALSE(IsSeen(frame));
    person.Type(u"S");
    const auto list = Find<IQVListView>(u"AtPeerListView");
    EXPECT_EQ(list->GetItemCount(), 30) << "without the user";
    EXPECT_GE(frame->GetRect().top, 0);
    EXPECT_LT(frame->GetRect().top, 32);
    person.Wheel(list, -100);
    person.Type(u"el1");
    EXPECT_EQ(frame->GetSize(), (SIZE{270, 320}));
    ASSERT_EQ(Candidates().size(), 10u);
    EXPECT_EQ(nameIn(Candidates()[0]), u"Sel10");
    EXPECT_FALSE(Candidates()[8]->FindByName(u"splitLine")->IsHidden());
    EXPECT_TRUE(Candidates()[9]->FindByName(u"splitLine")->IsHidden());
    person.Type(u"x");
    EXPECT_FALSE(IsSeen(frame));
    person.Key(8);
    person.Click(Candidates()[2]);
    EXPECT_EQ(input->GetMessage()->GetText(), u"@Sel12 ");

    Query<IZRChatPlugin>(center->GetPlugin(ZRPluginKey::Chat))->InsertAtPeer(7, u"Ann");
    EXPECT_EQ(input->GetMessage()->GetText(), u"@Sel12 @Ann ") << "where none is typed, nothing is replaced";
}

TEST_F(TypingTest, KeysChooseACandidateAndSendNothing)
{
    for (int32_t number = 10; number < 40; ++number)
        Bring("Sel" + std::to_string(number));
    const auto chosenBy = [this](std::initializer_list<uint32_t> keys)
    {
        input->Clear();
        person.Type(u"@S");
        for (const uint32_t key : keys)
            person.Key(key);
        EXPECT_TRUE(input->HasFocus());
        EXPECT_THAT(Candidates(), IsEmpty());
        return Util::Convert::Utf8FromWS(input->GetMessage()->GetText());
    };
    using namespace QVKey;
    EXPECT_EQ(chosenBy({Return}), "@Sel10 ");
    EXPECT_EQ(chosenBy({Up, Down, Down, Up, Tab}), "@Sel11 ");
    EXPECT_EQ(chosenBy({Escape}), "@S");

    person.Type(u"e");
    for (int32_t row = 0; row < 40; ++row)
        person.Key(Down);
    const RECT marked = Candidates().back()->GetRectInWindow();
    EXPECT_EQ(marked.bottom, Find(u"AtPeerListView")->GetRectInWindow().bottom) << "the mark is in sight";
    person.Compose(u"l");
    person.Key(Return);
    EXPECT_EQ(Candidates().size(), 30u) << "an input method keeps its keys";
    person.Commit(u"l3");
    person.Key(Return);
    EXPECT_EQ(input->GetMessage()->GetText(), u"@Sel30 ") << "other candidates, from the top";

    EXPECT_THAT(Rows(), IsEmpty());
    person.Key(Return);
    EXPECT_THAT(Rows(), ElementsAre("Self:", "@Sel30 "));
    serverRoom.Silence(self, 15'000);
    person.Type(u"@S");
    person.Key(Escape), person.Key(Return), Turn();
    EXPECT_EQ(input->GetText(), u"@S") << "it comes back";
    EXPECT_THAT(Candidates(), IsEmpty());
    person.Key(Tab);
    EXPECT_FALSE(input->HasFocus()) << "without the list";
}

TEST_F(TypingTest, WhatIsWrittenAfterAMentionArrives)
{
    TestClient other(roomServer, Invent("Ann").Uid());
    other.Enter(serverRoom);
    Bring("想和你一起去很远很远的地方看海的宋思远");
    const auto mention = [this]
    {
        person.Type(u"@宋");
        EXPECT_EQ(Candidates().size(), 1u);
        person.Key(escape);
        EXPECT_THAT(Candidates(), IsEmpty());
        person.Type(u"思远");
        ASSERT_EQ(Candidates().size(), 1u);
        person.Click(Candidates()[0]);
    };
    mention();
    person.Type(u"sing us a song!"), person.Type(u"!");
    EXPECT_TRUE(IsTooLong());
    Send(u"");
    EXPECT_THAT(Heard(other, self), ElementsAre("MIF|@想和你一起去很远很远的地… |sing us a song!"));
    EXPECT_THAT(LastRows(1), ElementsAre("@想和你一起去很远很远的地… sing us a song!"));

    person.Type(u"as long as it is"), person.Key(left);
    mention();
    EXPECT_EQ(input->GetText(), u"as long as it i@宋思远s") << "there is no room for the name";
}

TEST_F(TypingTest, WhatIsWithdrawnOrHasNoConversationFails)
{
    const auto plugin = Query<IZRChatPlugin>(center->GetPlugin(ZRPluginKey::Chat));
    EXPECT_EQ(plugin->OpenPrivateChat(7, u"Ann"), E_FAIL);
    EXPECT_TRUE(log.Contains("老交友私聊功能已撤下"));
    EXPECT_EQ(Find<ZRPrivateMessageCtrl>(u"PrivateMessageCtrl")->AddMessage(nullptr), E_FAIL);
    EXPECT_TRUE(Find(u"private_message")->IsHidden());
    EXPECT_EQ(Find<ZRChatCtrl>(u"ChatCtrl")->SetRoomId(1), E_FAIL);

    const auto page = Make<ZRChatCtrl>();
    ASSERT_EQ(page->Create(Find(u"MainFrame")), S_OK);
    Turn(200);
    view = page->FindByName(u"ChatViewEx");
    input = page->FindByName<ZRChatRichEdit>(u"ChatInput");
    input->SetFocus();
    Send(u"hello");
    EXPECT_EQ(input->GetText(), u"hello");
    EXPECT_THAT(Rows(), ElementsAre("消息没有发出：网络连接失败"));

    Leave();
    EXPECT_EQ(plugin->InsertAtPeer(7, u"Ann"), E_FAIL);
}

TEST_F(ChatTest, OpensWithTheLastLinesAndShowsPromptsAndFlowers)
{
    Server::User& host = Seat(hostUid, "Host", 0);
    Say(host, "before");
    Enter();
    Say(host, "meanwhile");
    AwaitChat();
    EXPECT_THAT(Rows(), ElementsAre("  Host:", "before", "  Host:", "meanwhile"));

    const auto prompt = [&](std::optional<uint64_t> first, uint64_t uid, const char* text)
    {
        FavaorPush push;
        if (first)
            push.set_value_1(*first);
        push.set_uid(uid);
        push.set_text(text);
        server.Push(Push::FavorRoom, push);
        Turn();
    };
    chat.Prompt(me, "for all");
    Turn();
    prompt(0, self, "for me");
    prompt(0, hostUid, "for another");
    prompt(std::nullopt, self, "incomplete");
    auto& gifts = roomServer.Get<Server::GiftFeature>();
    Server::User& giver = Bring("Ann");
    roomServer.Get<Server::WalletFeature>().Of(giver).flowers.SetTime(3 * Server::FlowerBed::timeOfOne);
    ASSERT_EQ(gifts.Treat(giver, host, Server::Shop::flower, 3), 0u);
    ASSERT_EQ(gifts.Treat(giver, host, Server::Shop::candy, 1), 0u);
    serverRoom.Sit(self, 0);
    Turn();
    prompt(0, self, "for a host");
    EXPECT_THAT(LastRows(4), ElementsAre("meanwhile", "for all", "for me", "Ann 送给Host   x3"));
}

TEST_F(ChatTest, MarksStandBeforeTheNameEachWithItsTip)
{
    BadgeItem& badge = *roomServer.Get<Server::ProfileFeature>().properties.add_badge_items();
    badge.set_badge_id(1), badge.set_badge_level(1), badge.set_badge_name("人气之星");
    badge.set_badge_pic("1-1");
    Open();
    AddPrompts();
    const auto marksOf = [&](Server::User& user)
    {
        Turn();
        Say(user, "hi");
        Texts tips;
        for (int32_t x = 12; x < 130; x += 8)
            if (Rest(AtLastSender(x)); !Tip().empty() && (tips.empty() || tips.back() != Tip()))
                tips.push_back(Tip());
        return tips;
    };

    constexpr std::pair<USER_TYPE, const char*> roles[] = {{USER_TYPE_SUPER_ADMIN, "超级管理员"},
                                                           {USER_TYPE_OWNER, "房主"},
                                                           {USER_TYPE_ADMIN, "主持人"},
                                                           {USER_TYPE_ROOM_MANAGER, "房间管理员"},
                                                           {USER_TYPE_ROOM_CONTROLLER, "场控"}};
    Server::User& ann = Bring("Ann");
    EXPECT_THAT(marksOf(ann), IsEmpty());
    for (const auto& [role, tip] : roles)
    {
        serverRoom.SetRole(ann, role);
        EXPECT_THAT(marksOf(ann), ElementsAre(tip));
    }

    // A seat takes the place of the role, also where it has no icon.
    serverRoom.Sit(ann.Uid(), 4);
    EXPECT_THAT(marksOf(ann), ElementsAre("4号女嘉宾"));
    serverRoom.Sit(ann.Uid(), 5);
    EXPECT_THAT(marksOf(ann), IsEmpty());
    Server::User& bob = Seat(6001, "Bob", 8);
    EXPECT_THAT(marksOf(bob), ElementsAre("8号男嘉宾"));
    serverRoom.Sit(bob.Uid(), 3);
    EXPECT_THAT(marksOf(bob), IsEmpty());

    UserBadgeInfo& worn = *bob.properties.mutable_badge_list()->add_infos();
    worn.set_badge_id(1), worn.set_badge_level(1);
    serverRoom.SetWealthRank(Ennoble(bob, 2), 10);
    serverRoom.Sit(bob.Uid(), 4);
    Turn();
    Say(bob, "the badge's picture is fetched for this line");
    AwaitDownloads();
    EXPECT_THAT(marksOf(bob), ElementsAre("男爵勋章 近30天消费200,000金豆可获得", "本周财富榜第10名",
                                          "4号男嘉宾", "人气之星"));

    Ennoble(me, 1);
    Turn();
    input->SetFocus(), person.Type(u"me"), person.Key(enter);
    Rest(AtLastSender(30));
    EXPECT_EQ(Tip(), "骑士勋章 近30天已消费100,000星豆");
}

TEST_F(ChatTest, TheTipOfAPeerageStaysUnderThePointerWhileItsLineIsSeen)
{
    Open();
    AddPrompts();
    Server::User& peer = Bring(Ennoble(Invent("Ann"), 3, true));
    EXPECT_FALSE(Find(u"PeeragesChatCtrl")) << "a lapsed peer is not announced";
    Ennoble(Bring("Bob"), 3);
    Turn();
    EXPECT_FALSE(Find(u"PeeragesChatCtrl")) << "nor one who was there already";

    const auto moveIntoTip = [&]
    {
        Say(peer, "hi");
        Rest(AtLastSender(30));
        person.Move(Find(u"PeeragesTipCtrl"));
        Turn(500);
        EXPECT_THAT(Tip(), HasSubstr("子爵"));
    };
    moveIntoTip();
    person.Move(Find(u"TB_Chat"));
    EXPECT_EQ(Tip(), "");

    for (const int32_t lines : {20, 100})
    {
        moveIntoTip();
        AddPrompts(1), Turn(100);
        EXPECT_NE(Tip(), "");
        AddPrompts(lines), Turn(100);
        EXPECT_EQ(Tip(), "") << lines;
    }

    serverRoom.SetRole(peer, USER_TYPE_ADMIN);
    Turn();
    Say(peer, "hi");
    Rest(AtLastSender(78));
    EXPECT_EQ(Tip(), "主持人");
    AddPrompts(1);
    EXPECT_EQ(Tip(), "");
}

TEST_F(ChatTest, ANameOpensTheMenuOrTheCard)
{
    constexpr uint64_t largeUid = (uint64_t(5) << 32) + 7;
    EnterAsHost();
    AwaitChat();
    AddPrompts();
    Server::User& user = Bring(roomServer.AddUser(largeUid, "Annabel", GENDER_FEMALE));
    Say(user, "hello there");
    const size_t windows = person.GetOwned().size();
    Click(AtFoot(20, 12)), Click(AtFoot(20, 12), QVMessage::RightButton);
    Turn(1000);
    EXPECT_EQ(person.GetOwned().size(), windows) << "the text is no link";

    Click(AtLastSender(20), QVMessage::RightButton);
    GuiDriver(person.GetPopup()).Click(Util::Text::FromNumber(uint32_t(ZRUserAction::ForbidSpeak)));
    Turn();
    EXPECT_TRUE(serverRoom.IsSilenced(largeUid));

    // A new line carries the name away while the button is down.
    Say(Bring("Clara"), "me too");
    person.GetPixel({});
    Turn(300); // to see it
    person.Move(AtLastSender(20));
    person.Press();
    Say(Bring("Bob"), "hi");
    person.Release();
    Turn(1000);
    ASSERT_TRUE(person.GetPopup());
    EXPECT_EQ(GuiDriver(person.GetPopup()).GetText(u"Nick"), u"Clara");
}

TEST_F(ChatTest, AClickGoesToTheNameThatStoodThereWhenTheHandSetOut)
{
    Open();
    AddPrompts();
    Server::User& ann = Bring("Ann");
    Server::User& bob = Bring("Bob");
    person.pause = 0; // the test itself moves the clock
    const auto sayAndShow = [&](Server::User& user, uint64_t milliseconds)
    {
        Say(user, "hi");
        person.GetPixel({});
        Turn(milliseconds);
    };
    for (const uint32_t button : {QVMessage::LeftButton, QVMessage::RightButton})
    {
        const auto click = [&]
        {
            Click(AtLastSender(20), button);
            if (button == QVMessage::RightButton)
                GuiDriver(person.GetPopup())
                    .Click(Util::Text::FromNumber(uint32_t(ZRUserAction::ViewProfile)));
            Turn();
            return TakeCards();
        };
        sayAndShow(ann, 1000);
        sayAndShow(bob, reactionTime - 1);
        EXPECT_THAT(click(), ElementsAre(ann.Uid()));
        Turn(1000);
        EXPECT_THAT(click(), ElementsAre(bob.Uid()));
    }
}

TEST_F(ChatTest, WhatOpensOrClosesAboveTheChatLeadsNoClickToAnotherName)
{
    roomServer.Get<Server::NoticeFeature>().Publish(serverRoom, hostUid, "Welcome");
    Open();
    Turn(2000); // the notice opens by itself
    Server::User& ann = Bring("Ann");
    person.pause = 0; // the test itself moves the clock
    const auto isAnnAt = [&](POINT point)
    {
        Click(point);
        Turn();
        return TakeCards() == std::vector{ann.Uid()};
    };
    for (const int32_t prompts : {5, 20}) // which do not fill the view, and do
        for (const auto button : {u"CloseNotice", u"NoticeButton"})
        {
            SCOPED_TRACE(prompts);
            AddPrompts(prompts);
            Say(ann, "hi");
            Turn(1000);
            POINT name = AtFoot(20, 0);
            for (; !isAnnAt(name); Turn(1000))
                ASSERT_GT(name.y -= 10, AtFoot(0, view->GetSize().cy).y);
            Turn(1000);
            person.Click(button);
            person.GetPixel({});
            Turn(100);
            EXPECT_TRUE(isAnnAt(name));
        }
}

TEST_F(ChatTest, ABurstIsLaidOutOnceAndPaintedOnce)
{
    Open();
    Bring(Ennoble(Invent("Ann"), 1));
    AddPrompts(2);
    Turn(30'000);
    // Each layout in between would carry the banner a little further up.
    int32_t moves = 0, paints = 0;
    const auto banner = Find(u"PeeragesChatCtrl");
    QVListener listener;
    listener.OnMessage(banner, QVMsg::Sized, [&](QVMessage&) { ++moves; });
    listener.OnMessage(view, QVMsg::Paint, [&](QVMessage&) { ++paints; });
    for (int32_t number = 0; number < 1000; ++number)
        chat.Say(*roomServer.FindUser(7001), std::to_string(number));
    Turn();
    person.GetPixel({});
    EXPECT_TRUE(banner->IsDestroyed());
    EXPECT_EQ(moves, 0);
    EXPECT_EQ(paints, 1);
    EXPECT_THAT(LastRows(1), ElementsAre("999"));
}

TEST_P(ChatLookTest, ShowsEveryKindOfLineTheTipsTheListAndThePicker)
{
    BadgeItem& badge = *roomServer.Get<Server::ProfileFeature>().properties.add_badge_items();
    badge.set_badge_id(2), badge.set_badge_level(3), badge.set_badge_name("金牌红娘");
    badge.set_badge_pic("2-3");
    FillRoom();
    Open();
    // Pop-ups keep to the screen, which is smaller than the window.
    const RECT all = hostWindow->GetScreenRect();
    hostWindow->MoveToScreen(GetScreenSize().cx - all.Width() - 60, GetScreenSize().cy - all.Height());
    Server::User& woman = *roomServer.FindUser(2002);
    Server::User& man = *roomServer.FindUser(2007);
    UserBadgeInfo& worn = *woman.properties.mutable_badge_list()->add_infos();
    worn.set_badge_id(2), worn.set_badge_level(3);
    serverRoom.SetWealthRank(Ennoble(woman, 3, true), 2);
    Turn();
    Say(woman, "大家好");
    AddPrompts();
    AwaitDownloads();

    chat.Prompt(me, "欢迎来到“周末相亲会”，请不要发广告");
    Server::User& peer = Bring(Ennoble(Invent("看晚霞的人"), 7));
    serverRoom.SetRole(peer, USER_TYPE_OWNER);
    Bring("晚风");
    Turn(10'000);
    Say(peer, "来晚了{41}今晚的嘉宾都好棒😊祝大家都能找到对的人{53}");
    roomServer.Get<Server::WalletFeature>().Of(peer).flowers.SetTime(2 * Server::FlowerBed::timeOfOne);
    roomServer.Get<Server::GiftFeature>().Treat(peer, woman, Server::Shop::flower, 2);
    chat.AnnounceCouple(serverRoom, man, woman);
    Say(woman, "好开心呀");
    Rest(AtLastSender(78));
    EXPECT_EQ(Tip(), "本周财富榜第2名");
    person.Click(input);
    person.Type(u"恭喜@晚");
    LeavePicture("Chat-list");
    person.Click(Find(u"AtPeerListItem"));
    Rest(AtLastSender(78));
    LeavePicture("Chat-lines");

    Rest(AtLastSender(30));
    EXPECT_THAT(Tip(), HasSubstr("子爵"));
    const RECT tip = Find(u"PeeragesTipCtrl")->GetScreenRect();
    EXPECT_EQ(IntersectRect(tip, hostWindow->GetScreenRect()), tip);
    LeavePicture("Chat-peerage");

    Rest(AtFoot(200, 200));
    person.Type(u"一二三四五六七八九十一二三四五六七八");
    LeavePicture("Chat-too-long");
    person.Click(u"selectface");
    const auto picker = Shown(u"FaceSelWnd");
    ASSERT_TRUE(picker);
    GuiDriver atPicker(picker);
    atPicker.Move(AtFace(40));
    Turn(500);
    EXPECT_EQ(atPicker.GetTooltip(), u"比心");
    const RECT place = picker->GetScreenRect();
    const int32_t rounding = 1; // units are coarser than pixels
    EXPECT_TRUE(place.left >= 0 && place.right <= GetScreenSize().cx + rounding);
    EXPECT_LT(place.bottom, Find(u"selectface")->GetScreenRect().top);
    LeavePicture("Chat-picker");
}
