#include "Server/Crowd.h"

#include "Server/Feature.h"

#include <algorithm>

using namespace mavu::love;

namespace
{
// New people are invented until the crowd knows this many times as many as the room is to hold. Then people
// who have left come back.
constexpr size_t acquaintances = 3;

void Move(Server::User& user, std::vector<Server::User*>& from, std::vector<Server::User*>& to)
{
    // The search starts at the end, where a person who was just invented stands.
    std::iter_swap(std::find(from.rbegin(), from.rend(), &user), from.rbegin());
    from.pop_back();
    to.push_back(&user);
}
} // namespace

namespace Server
{
Crowd::Crowd(RoomServer& server, Room& room, const Manner& manner)
    : room(room),
      m_server(server),
      m_people(manner.people),
      m_dice(manner.seed),
      // Each crowd has uids of its own.
      m_firstUid(500'000'000 + uint64_t(room.Id()) * 1'000'000),
      m_nextUid(m_firstUid),
      m_host(server.AddUser(m_firstUid, "", GENDER_FEMALE)),
      m_timer([this](uint32_t) { Act(); })
{
    room.crowd = this;
    // The first person is the host, who is on neither list.
    Invent();
    m_away.clear();
    m_host.profile.set_name("主持人小雅");
    room.SetRole(m_host, USER_TYPE_ADMIN);
    server.Enter(m_host, room);
    for (size_t count = 0; count < m_people; ++count)
        Arrive();
    server.Tell(&Feature::PrepareRoom, *this);
    while (m_second < 0)
        Act();
    m_timer.SetInterval(1000);
}

Crowd::~Crowd()
{
    m_server.Leave(m_host);
    while (!m_there.empty())
        m_server.Leave(*m_there.back());
    room.crowd = nullptr;
}

std::vector<User*> Crowd::Guests() const
{
    std::vector<User*> guests;
    for (const VipUser& seat : room.Dating().vip_users())
        if (seat.seat_type() != SEAT_TYPE_HOST && IsOwn(seat.uid()))
            guests.push_back(m_server.FindUser(seat.uid()));
    return guests;
}

std::vector<User*> Crowd::Guests(GENDER gender) const
{
    std::vector<User*> guests = Guests();
    std::erase_if(guests, [=](const User* guest) { return guest->profile.gender() != gender; });
    return guests;
}

User& Crowd::Invent()
{
    User& user = m_server.AddUser(m_nextUid++, "", GENDER_NONE);
    Server::Invent(user, &user == &m_host || Roll(2) ? GENDER_FEMALE : GENDER_MALE, m_dice);
    std::string& name = *user.profile.mutable_name();
    if (!m_names.insert(name).second)
        name += std::to_string(user.Uid() - m_firstUid);
    m_away.push_back(&user);
    m_server.Tell(&Feature::PreparePerson, *this, user);
    return user;
}

bool Crowd::Happens(Rhythm::At time) const
{
    const int64_t since = m_second - m_visitSecond - time.first;
    return since == 0 || (since > 0 && time.every && since % time.every == 0);
}

void Crowd::After(int64_t seconds, std::function<void()> deed)
{
    m_deeds.emplace(m_second + std::max<int64_t>(seconds, 1), std::move(deed));
}

void Crowd::AfterTheResult(std::function<void()> deed)
{
    if (room.Stage() == STAGE_SELECT || room.Stage() == STAGE_RESULT)
        After(Rhythm::choosing + Rhythm::result, std::move(deed));
    else
        deed();
}

void Crowd::OnEnter(User& user)
{
    if (IsOwn(user.Uid()) && &user != &m_host)
        Move(user, m_away, m_there);
    else if (m_server.ClientsIn(room) == std::vector{&user})
        m_visitSecond = m_second;
}

void Crowd::OnLeave(User& user)
{
    if (IsOwn(user.Uid()) && &user != &m_host)
        Move(user, m_there, m_away);
}

void Crowd::Act()
{
    ++m_second;
    ComeAndGo();
    while (const auto deed = m_deeds.extract(m_second))
        deed.mapped()();
    m_server.Tell(&Feature::Play, *this);
}

void Crowd::ComeAndGo()
{
    if (!m_host.room && !room.IsBanned(m_host.Uid()))
        m_server.Enter(m_host, room);
    // Features bring people in too, so a room that is too full admits nobody else.
    const bool isPacked = m_there.size() > m_people + m_people / 8;
    if (Happens(m_there.size() < m_people ? Rhythm::arrival : Rhythm::arrivalWhenFull) && !isPacked)
        Arrive();
    User* const user = Happens(Rhythm::departure) ? Somebody() : nullptr;
    if (user && !room.SeatOf(user->Uid()) && !m_regulars.contains(user->Uid()))
        m_server.Leave(*user);
}

void Crowd::Arrive()
{
    const bool isStranger = m_there.size() + m_away.size() < acquaintances * m_people;
    User* const user = isStranger ? &Invent() : m_away.empty() ? nullptr : Pick(m_away);
    if (user && !room.IsBanned(user->Uid()))
        m_server.Enter(*user, room);
}
} // namespace Server
