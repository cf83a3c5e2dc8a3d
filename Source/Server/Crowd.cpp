#include "Server/Crowd.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Server/RoomChat.h"

#include <algorithm>

using namespace mavu::love;

namespace
{
constexpr size_t wealthRanks = 5;
constexpr int waitingPerGender = 3;
constexpr int speakingTime = 8; // seconds, here and below
constexpr int choosingTime = 30;
constexpr int partingTime = 15;
constexpr int resultTime = 25;

constexpr std::string_view smallTalk[] = {
    "大家晚上好",         "今晚人真多呀",       "主持人声音好好听",         "支持一下！",          "哈哈哈哈",
    "期待今晚的牵手",     "下班了，来看看大家", "有同城的朋友吗？",         "这期嘉宾颜值好高",    "加油加油",
    "刚做完饭，边吃边看", "缘分要靠自己争取",   "外面下雨了，在这里真温暖", "祝大家都能找到对的人"};
constexpr std::string_view introductions[] = {"大家好，我是%s，来自%s，很高兴认识大家",
                                              "我叫%s，在%s工作，平时喜欢看书和运动",
                                              "晚上好，我是%s，%s人，希望今晚能遇到你"};
constexpr std::string_view cheers[] = {"恭喜恭喜！", "太甜了吧", "要幸福哦", "好浪漫", "羡慕了"};

std::string Fill(std::string_view form, const std::string& first, const std::string& second = {})
{
    const auto filled = Format(Util::Convert::WSFromUtf8(form), first, second);
    return Util::Convert::Utf8FromWS(filled);
}
} // namespace

Server::Crowd::Crowd(RoomServer& server, Room& room, const Manner& manner)
    : m_server(server),
      m_room(room),
      m_manner(manner),
      m_dice(manner.seed),
      // Each crowd has uids of its own.
      m_firstUid(500'000'000 + uint64_t(room.Id()) * 1'000'000),
      m_nextUid(m_firstUid + 1),
      m_host(server.AddUser(m_firstUid, "", GENDER_FEMALE)),
      m_timer([this](uint32_t) { Act(); })
{
    Invent(m_host, m_dice);
    m_host.profile.set_name("主持人小雅");
    room.SetRole(m_host, USER_TYPE_ADMIN);
    server.Enter(m_host, room);
    server.Properties() = InventBadges();
    while (m_there.size() < manner.people)
    {
        Arrive();
        if (m_there.size() <= wealthRanks)
            room.SetWealthRank(*m_there.back(), uint32_t(m_there.size()));
    }
    // The evening has begun already.
    for (int second = 0; second < 60; ++second)
        Act();
    m_timer.SetInterval(1000);
}

Server::Crowd::~Crowd()
{
    m_server.Leave(m_host);
    for (User* user : m_there)
        m_server.Leave(*user);
}

void Server::Crowd::Act()
{
    m_secondsInStage = m_stage == m_room.Dating().dating_stage() ? m_secondsInStage + 1 : 0;
    m_stage = m_room.Dating().dating_stage();

    ComeAndGo();
    JoinWaitingLists();
    Like();
    Talk();
    Choose();
    GoHome();
    ReceiveGifts();
    if (IsNeededAsHost())
        Lead();
    else
        m_room.StandUp(m_host.Uid());
}

void Server::Crowd::Arrive()
{
    User* user = nullptr;
    // There are three times as many people as the room holds; then old friends come back.
    if (m_nextUid - m_firstUid <= 3 * m_manner.people)
    {
        user = &m_server.AddUser(m_nextUid++, "", GENDER_NONE);
        Invent(*user, m_dice);
        std::string& name = *user->profile.mutable_name();
        if (!m_names.insert(name).second)
            name += std::to_string(user->Uid() - m_firstUid);
    }
    else
    {
        std::swap(m_away[Roll(m_dice, m_away.size())], m_away.back());
        user = m_away.back();
        m_away.pop_back();
    }
    if (m_room.IsBanned(user->Uid()))
        return m_away.push_back(user);
    m_there.push_back(user);
    m_server.Enter(*user, m_room);
}

Server::User& Server::Crowd::Somebody()
{
    for (;;)
    {
        if (m_there.empty())
            Arrive();
        User*& place = m_there[Roll(m_dice, m_there.size())];
        if (place->room == &m_room)
            return *place;
        m_away.push_back(place);
        place = m_there.back();
        m_there.pop_back();
    }
}

void Server::Crowd::ComeAndGo()
{
    if (!m_host.room && !m_room.IsBanned(m_host.Uid()))
        m_server.Enter(m_host, m_room);
    if (m_there.size() < m_manner.people ? Happens(3) : Happens(12))
        Arrive();
    User& user = Somebody();
    if (Happens(8) && m_there.size() > 1 && !m_room.SeatOf(user.Uid()))
    {
        std::iter_swap(std::ranges::find(m_there, &user), m_there.end() - 1);
        m_there.pop_back();
        m_away.push_back(&user);
        m_server.Leave(user);
    }
}

void Server::Crowd::JoinWaitingLists()
{
    const User& user = Somebody();
    const int length = user.profile.gender() == GENDER_MALE ? m_room.Waiting().male_users_size()
                                                            : m_room.Waiting().female_users_size();
    if (length < waitingPerGender)
        m_room.Wait(user.Uid(), 1);
}

void Server::Crowd::Like()
{
    if (User& target = Somebody(); Happens(10) && !m_room.SeatOf(target.Uid()))
        m_server.Like(Somebody(), target);
}

void Server::Crowd::Talk()
{
    if (Happens(10))
        Say(Somebody(), m_stage == STAGE_RESULT ? Pick(m_dice, cheers) : Pick(m_dice, smallTalk));
}

std::vector<Server::User*> Server::Crowd::Guests()
{
    std::vector<User*> guests;
    for (const VipUser& seat : m_room.Dating().vip_users())
        if (seat.seat_type() != SEAT_TYPE_HOST && IsOwn(seat.uid()))
            guests.push_back(m_server.FindUser(seat.uid()));
    return guests;
}

void Server::Crowd::Choose()
{
    if (m_stage != STAGE_SELECT)
        return;
    for (const User* guest : Guests())
    {
        const VipUser& own = *m_room.SeatOf(guest->Uid());
        if (own.love_uid() ? !Happens(100) : !Happens(8))
            continue;
        std::vector<uint64_t> others;
        for (const VipUser& other : m_room.Dating().vip_users())
            if (other.uid() && other.seat_type() != SEAT_TYPE_HOST && other.seat_type() != own.seat_type())
                // To be chosen is charming.
                others.insert(others.end(), other.love_uid() == own.uid() ? 4 : 1, other.uid());
        if (!others.empty())
            m_room.SetLover(guest->Uid(), Pick(m_dice, others));
    }
}

void Server::Crowd::GoHome()
{
    if (m_stage == STAGE_RESULT && m_secondsInStage == partingTime)
        for (const User* guest : Guests())
            if (Roll(m_dice, 3))
                m_room.StandUp(guest->Uid());
}

// Gifts raise the level of a guest.
void Server::Crowd::ReceiveGifts()
{
    const VipUser& seat = Pick(m_dice, m_room.Dating().vip_users());
    if (!Happens(8) || !seat.uid() || seat.seat_type() == SEAT_TYPE_HOST)
        return;
    constexpr uint32_t smallLevels = 9;
    constexpr uint32_t highest = 11 * smallLevels - 1;
    const uint32_t level = seat.dating_level_new();
    const uint32_t steps = level ? (level / 100 - 1) * smallLevels + level % 100 : 0;
    const uint32_t more = std::min(steps + uint32_t(Roll(m_dice, 4)), highest);
    m_room.SetLevel(seat.uid(), (more / smallLevels + 1) * 100 + more % smallLevels + 1);
}

bool Server::Crowd::IsNeededAsHost()
{
    const auto canLead = [this](const User* user)
    {
        const USER_TYPE role = m_room.Role(user->Uid());
        return role != USER_TYPE_USER && role != USER_TYPE_ROOM_CONTROLLER;
    };
    return m_host.room == &m_room && (!m_room.Host() || m_room.Host() == m_host.Uid()) &&
           std::ranges::none_of(m_server.ClientsIn(m_room), canLead);
}

void Server::Crowd::Lead()
{
    if (!m_room.Host())
    {
        m_room.Sit(m_host.Uid(), 0);
        m_room.SetVoice(m_host.Uid(), true);
        m_speakingSeat = 0;
    }
    if (m_stage != STAGE_SELECT)
        BringUp();

    const auto goOn = [this](std::string_view line)
    {
        m_speakingSeat = 0;
        m_room.SetStage(NextStage(m_stage));
        Say(m_host, line);
    };
    switch (m_stage)
    {
    case STAGE_UNSTARTED:
        if (m_secondsInStage >= 10 && !m_room.FreeSeat(GENDER_MALE) && !m_room.FreeSeat(GENDER_FEMALE))
            goOn("欢迎各位嘉宾！先请大家做个自我介绍");
        break;
    case STAGE_INTRO:
        if (m_secondsInStage % speakingTime == 0 && !LetNextGuestSpeak())
            goOn("现在请选择你心动的人");
        break;
    case STAGE_SELECT:
        if (m_secondsInStage >= choosingTime)
        {
            goOn("时间到，来看看今晚的结果");
            NameCouples();
        }
        break;
    case STAGE_RESULT:
        if (m_secondsInStage >= resultTime)
            goOn("新的一轮开始了，请嘉宾们介绍一下自己");
        break;
    }
}

void Server::Crowd::BringUp()
{
    for (const GENDER gender : {GENDER_MALE, GENDER_FEMALE})
    {
        MakeRoomForClients(gender);
        const auto& waiting =
            gender == GENDER_MALE ? m_room.Waiting().male_users() : m_room.Waiting().female_users();
        const VipUser* seat = m_room.FreeSeat(gender);
        if (!seat || waiting.empty() || !Happens(3))
            continue;
        const auto client =
            std::ranges::find_if(waiting, [this](auto& entry) { return !IsOwn(entry.uid()); });
        m_room.Sit((client != waiting.end() ? *client : waiting[0]).uid(), seat->seat_no());
    }
}

// A waiting client need not wait for the next round.
void Server::Crowd::MakeRoomForClients(GENDER gender)
{
    const auto& waiting =
        gender == GENDER_MALE ? m_room.Waiting().male_users() : m_room.Waiting().female_users();
    const bool isClientWaiting =
        std::ranges::any_of(waiting, [this](const WaitingUser& entry) { return !IsOwn(entry.uid()); });
    if (!isClientWaiting || m_room.FreeSeat(gender))
        return;
    auto guests = Guests();
    std::erase_if(guests, [=](const User* guest) { return guest->profile.gender() != gender; });
    if (!guests.empty())
        m_room.StandUp(Pick(m_dice, guests)->Uid());
}

bool Server::Crowd::LetNextGuestSpeak()
{
    const auto& seats = m_room.Dating().vip_users();
    if (m_speakingSeat)
        m_room.SetVoice(seats[m_speakingSeat].uid(), false);
    while (++m_speakingSeat < seats.size())
        if (const uint64_t uid = seats[m_speakingSeat].uid())
        {
            m_room.SetVoice(uid, true);
            if (const User& guest = *m_server.FindUser(uid); IsOwn(uid))
                Say(guest, Fill(Pick(m_dice, introductions), guest.profile.name(), guest.profile.city()));
            return true;
        }
    return false;
}

void Server::Crowd::NameCouples()
{
    for (const VipUser& seat : m_room.Dating().vip_users())
    {
        const VipUser* lover = m_room.SeatOf(seat.love_uid());
        if (lover && lover->love_uid() == seat.uid() && seat.seat_no() < lover->seat_no())
            Say(m_host, Fill("恭喜%s号和%s号牵手成功！", std::to_string(seat.seat_no()),
                             std::to_string(lover->seat_no())));
    }
}

void Server::Crowd::Say(const User& user, std::string_view line)
{
    const auto message =
        RoomChat::Line(m_room.Id(), user.Uid(), Util::Convert::WSFromUtf8(user.profile.name()),
                       Util::Convert::WSFromUtf8(line));
    m_server.Push(m_room, RoomChat::Said, RoomChat::Write(message));
}
