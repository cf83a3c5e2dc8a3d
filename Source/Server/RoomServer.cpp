#include "Server/RoomServer.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/MessageLoop.h"
#include "Server/Feature.h"
#include "VUdod_old/Protocol/Commands.h"

#include <algorithm>

using namespace Server;

namespace
{
constexpr size_t maxRequestSize = 64 << 10;
constexpr uint64_t heartbeatInterval = RoomServer::heartbeatSeconds * 1000;
constexpr uint64_t longestSilence = 3 * heartbeatInterval;

enum Timer : uint32_t
{
    DeliveryTimer = 1,
    SilenceTimer
};

std::u16string_view RefusalText(uint32_t code)
{
    switch (code)
    {
    case ErrorCode::Success: return u"";
    case ErrorCode::KickedOut: return u"你已被请出该房间，请稍后再来";
    case ErrorCode::VipSeatsFull: return u"嘉宾席已满";
    case ErrorCode::WaitingListFull: return u"排队人数已满";
    case ErrorCode::NameAlreadyExists: return u"昵称已被使用";
    case ErrorCode::NoHost: return u"主持人不在";
    case ErrorCode::SignInExpired: return u"登录已失效";
    case ErrorCode::BalanceTooLow: return u"余额不足";
    case ErrorCode::StockTooLow: return u"库存不足";
    case Refusal::NotInRoom: return u"用户不在房间里";
    case Refusal::NoSuchRoom: return u"房间不存在";
    case Refusal::NoSuchUser: return u"用户不存在";
    case Refusal::NotNow: return u"现在不能进行该操作";
    case Refusal::NotOffered: return u"暂不支持该功能";
    default: return u"操作失败";
    }
}
} // namespace

class RoomServer::Client final : public ServerConnection
{
public:
    Client(RoomServer& server, User& user, IServerClient& client)
        : m_server(&server),
          m_user(user),
          m_client(client)
    {
    }
    ~Client() override
    {
        if (m_server)
            m_server->m_clients.erase(m_user.Uid());
    }

    void Request(uint32_t request, uint32_t command, IKZBuffer* body) override
    {
        const uint32_t answerTime = m_server ? m_server->settings.answerTime : 0;
        if (!answerTime)
            return Answer(request, command, body);
        Util::Misc::GetMainThreadLoop()->PostDelayedTask(
            [this, live = std::weak_ptr(m_live), request, command, body = ComPtr(body)]
            {
                if (!live.expired())
                    Answer(request, command, body);
            },
            answerTime);
    }

    User& Of() const { return m_user; }
    void Push(uint32_t push, IKZBuffer* body) { m_client.OnPush(push, body); }
    void Close()
    {
        m_server = nullptr;
        m_client.OnClose();
    }

private:
    void Answer(uint32_t request, uint32_t command, IKZBuffer* body)
    {
        if (!m_server)
            return;
        auto reply = Make<IKZBuffer>();
        const uint32_t code = m_server->Answer(m_user, command, *body, reply);
        m_client.OnAnswer(request, code, RefusalText(code), reply);
        m_server->Deliver();
    }

    RoomServer* m_server; // null once the server has closed the connection
    User& m_user;
    IServerClient& m_client;
    const std::shared_ptr<bool> m_live = std::make_shared<bool>();
};

RoomServer::RoomServer(const Settings& settings)
    : settings(settings),
      m_timers([this](uint32_t id) { id == DeliveryTimer ? Deliver() : DropSilentUsers(); })
{
    AddFeatures(*this);
}

RoomServer::~RoomServer()
{
    for (const auto& [uid, client] : m_clients)
        client->Close();
}

std::unique_ptr<ServerConnection> RoomServer::Connect(uint64_t uid, IServerClient& client)
{
    if (!uid)
        return nullptr;
    if (const auto older = m_clients.extract(uid))
        older.mapped()->Close();
    auto connection =
        std::make_unique<Client>(*this, AddUser(uid, std::to_string(uid), mavu::love::GENDER_MALE), client);
    m_clients[uid] = connection.get();
    return connection;
}

Room& RoomServer::AddRoom(const Room::Plan& plan)
{
    return m_rooms.try_emplace(plan.id, plan, static_cast<Room::Listener&>(*this)).first->second;
}

User& RoomServer::AddUser(uint64_t uid, const std::string& name, mavu::love::GENDER gender)
{
    return m_users.try_emplace(uid, uid, name, gender).first->second;
}

Room* RoomServer::FindRoom(uint32_t id)
{
    const auto found = m_rooms.find(id);
    return found == m_rooms.end() ? nullptr : &found->second;
}

Room* RoomServer::FindRoomByShowNo(uint32_t showNo)
{
    const auto found =
        std::ranges::find_if(m_rooms, [=](auto& room) { return room.second.ShowNo() == showNo; });
    return found == m_rooms.end() ? nullptr : &found->second;
}

User* RoomServer::FindUser(uint64_t uid)
{
    const auto found = m_users.find(uid);
    return found == m_users.end() ? nullptr : &found->second;
}

const Credentials* RoomServer::CredentialsOf(uint64_t uid) const
{
    const auto found = m_credentials.find(uid);
    return found == m_credentials.end() ? nullptr : &found->second;
}

User* RoomServer::FindSignedIn(uint64_t account, std::string_view sessionKey)
{
    for (const auto& [uid, credentials] : m_credentials)
        if (credentials.account == account && credentials.sessionKey == sessionKey && !sessionKey.empty())
            return FindUser(uid);
    return nullptr;
}

std::vector<User*> RoomServer::ClientsIn(const Room& room)
{
    std::vector<User*> users;
    for (const auto& [uid, client] : m_clients)
        if (client->Of().room == &room)
            users.push_back(&client->Of());
    return users;
}

void RoomServer::Enter(User& user, Room& room)
{
    if (user.room == &room)
        return;
    Leave(user);
    room.Enter(user);
    // Tells only those who were there before: the newcomer learns all this from the answer to the entry.
    Deliver();
    Welcome(user, room);
}

void RoomServer::Leave(User& user)
{
    m_presences.erase(user.Uid());
    TakeOut(user);
}

void RoomServer::Welcome(User& user, Room& room)
{
    user.room = &room;
    if (room.crowd)
        room.crowd->OnEnter(user);
    Tell(&Feature::OnEnter, room, user);
    // No answer has the newcomer's own member record, so it is pushed.
    if (m_clients.contains(user.Uid()))
        room.TouchMember(user.Uid());
}

void RoomServer::TakeOut(User& user)
{
    Room* const room = std::exchange(user.room, nullptr);
    if (!room)
        return;
    if (room->crowd)
        room->crowd->OnLeave(user);
    room->Leave(user);
    Tell(&Feature::OnLeave, *room, user);
}

void RoomServer::OnChange(Room& room)
{
    m_changedRooms.push_back(&room);
    m_timers.SetTimeout(0, DeliveryTimer);
}

void RoomServer::OnStandUp(Room& room, User& user) { Tell(&Feature::OnStandUp, room, user); }

void RoomServer::OnStage(Room& room)
{
    Tell(&Feature::OnStage, room);
    if (room.Stage() != mavu::love::STAGE_RESULT)
        return;
    for (const auto& seat : room.Dating().vip_users())
        if (const auto* lover = room.SeatOf(seat.love_uid());
            lover && lover->love_uid() == seat.uid() && seat.seat_type() == mavu::love::SEAT_TYPE_MALE_VIP)
            Tell(&Feature::OnCouple, room, *FindUser(seat.uid()), *FindUser(lover->uid()));
}

void RoomServer::Watch(User& user)
{
    if (m_presences.empty())
        m_timers.SetInterval(heartbeatInterval, SilenceTimer);
    m_presences[user.Uid()] = {user.room, Clock::Now64()};
}

Room* RoomServer::Hear(User& user, uint32_t roomId)
{
    const auto found = m_presences.find(user.Uid());
    if (found == m_presences.end() || found->second.room->Id() != roomId)
        return nullptr;
    Presence& presence = found->second;
    presence.heard = Clock::Now64();
    if (!user.room)
    {
        presence.room->Enter(user);
        Welcome(user, *presence.room);
    }
    return presence.room;
}

void RoomServer::DropSilentUsers()
{
    for (const auto& [uid, presence] : m_presences)
        if (Clock::Now64() - presence.heard > longestSilence)
            TakeOut(*FindUser(uid));
    if (m_presences.empty())
        m_timers.Erase(SilenceTimer);
}

void RoomServer::AddHandler(uint32_t command, Handler handler)
{
    if (!m_handlers.emplace(command, std::move(handler)).second)
        throw std::logic_error("two features answer command " + std::to_string(command));
}

void RoomServer::Refuse(uint32_t command, uint32_t code) { m_refusals[command] = code; }

void RoomServer::Push(const Room& room, uint32_t push, ComPtr<IKZBuffer> body)
{
    m_letters.push_back({&room, 0, push, std::move(body)});
    m_timers.SetTimeout(0, DeliveryTimer);
}

void RoomServer::Push(const User& user, uint32_t push, ComPtr<IKZBuffer> body)
{
    m_letters.push_back({nullptr, user.Uid(), push, std::move(body)});
    m_timers.SetTimeout(0, DeliveryTimer);
}

void RoomServer::Deliver()
{
    for (Room* room : std::exchange(m_changedRooms, {}))
        for (const Room::News& news : room->TakeNews())
            m_letters.push_back({room, 0, news.push, news.body});
    for (const Letter& letter : std::exchange(m_letters, {}))
        for (const auto& [uid, client] : m_clients)
            if (letter.room ? client->Of().room == letter.room : uid == letter.uid)
                client->Push(letter.push, letter.body);
}

uint32_t RoomServer::Answer(User& user, uint32_t command, const IKZBuffer& request, ComPtr<IKZBuffer>& reply)
{
    const auto answer = [&]() -> uint32_t
    {
        if (const auto refusal = m_refusals.find(command); refusal != m_refusals.end() && refusal->second)
            return refusal->second;
        if (request.GetSize() > maxRequestSize)
            return Refusal::BadRequest;
        if (const auto handler = m_handlers.find(command); handler != m_handlers.end())
        {
            Caller caller{*this, user};
            return handler->second(caller, request, reply);
        }
        return Refusal::NotOffered;
    };
    const uint32_t code = answer();
    // Never the content: some requests carry credentials.
    Util::Log::Write(Util::Log::Detail, u"RoomServer", u"uid=%llu %s code=%lu", user.Uid(),
                     Command::NameOf(command), code);
    return code;
}
