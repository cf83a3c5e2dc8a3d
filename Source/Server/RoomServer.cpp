#include "Server/RoomServer.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Server/Handler.h"
#include "VUdod_old/Protocol/Catalogue.h"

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

const Handler* FindHandler(uint32_t command)
{
    static const auto handlers = []
    {
        std::map<uint32_t, Handler> all;
        for (const auto group : {RoomHandlers(), AdministrationHandlers(), SeatHandlers(), UserHandlers(),
                                 NoticeHandlers(), FavouriteHandlers(), ChatHandlers()})
            for (const Handler& handler : group)
                all[handler.command] = handler;
        return all;
    }();
    const auto found = handlers.find(command);
    return found == handlers.end() ? nullptr : &found->second;
}

// Questions about what this server does not offer: "nothing there" is the answer. Everything else that it
// does not know is refused, so that nothing looks done. An empty gift list would be asked for without end.
constexpr uint32_t emptyQueries[] = {Command::GetPkState,           Command::GetTruthActInfo,
                                     Command::GetQuestionsList,     Command::GetTruthActBalance,
                                     Command::GetUinSkey,           Command::GetUserLabel,
                                     Command::GetUserAdoreList,     Command::CheckMakeFriendsPermission,
                                     Command::GetRoomsByUsers,      Command::GetWealthRank,
                                     Command::GetBalance,           Command::GetEmotionFaceList,
                                     Command::GetGiftConfig,        Command::GetActInfo,
                                     Command::GetRoomUserScoreList, Command::GetUserDrawlotteryConfig,
                                     Command::GetActEntranceConfig};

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
        if (!m_server)
            return;
        auto reply = Make<IKZBuffer>();
        const uint32_t code = m_server->Answer(m_user, command, *body, reply);
        m_client.OnAnswer(request, code, RefusalText(code), reply);
        m_server->Deliver();
    }

    User& Of() const { return m_user; }
    void Push(uint32_t push, IKZBuffer* body) { m_client.OnPush(push, body); }
    void Close()
    {
        m_server = nullptr;
        m_client.OnClose();
    }

private:
    RoomServer* m_server; // null once the server has closed the connection
    User& m_user;
    IServerClient& m_client;
};

RoomServer::RoomServer()
    : m_timers([this](uint32_t id) { id == DeliveryTimer ? Deliver() : DropSilentUsers(); })
{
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
    const auto onChange = [this](Room& room)
    {
        m_changedRooms.push_back(&room);
        m_timers.SetTimeout(0, DeliveryTimer);
    };
    return m_rooms.try_emplace(plan.id, plan, onChange).first->second;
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
    // The newcomer learns all this from the answer to the entry.
    Deliver();
    user.room = &room;
}

void RoomServer::Leave(User& user)
{
    m_presences.erase(user.Uid());
    TakeOut(user);
}

void RoomServer::TakeOut(User& user)
{
    if (Room* room = std::exchange(user.room, nullptr))
        room->Leave(user);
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
        user.room = presence.room;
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

bool RoomServer::Like(const User& fan, User& target)
{
    if (!target.likedBy.insert(fan.Uid()).second)
        return false;
    target.profile.set_love_amount(target.profile.love_amount() + 1);
    target.profile.set_popularity(target.profile.popularity() + 1);
    target.Touch();
    if (!fan.room)
        return true;
    mavu::love::LikePush push;
    *push.mutable_user_info() = target.Numbers();
    Push(*fan.room, Push::Like, ToBuffer(push));
    return true;
}

uint32_t RoomServer::Answer(User& user, uint32_t command, const IKZBuffer& request, ComPtr<IKZBuffer>& reply)
{
    const auto answer = [&]() -> uint32_t
    {
        if (const auto refusal = m_refusals.find(command); refusal != m_refusals.end() && refusal->second)
            return refusal->second;
        if (request.GetSize() > maxRequestSize)
            return Refusal::BadRequest;
        if (const Handler* handler = FindHandler(command))
        {
            Caller caller{*this, user};
            return handler->answer(caller, request, reply);
        }
        return std::ranges::count(emptyQueries, command) ? ErrorCode::Success : Refusal::NotOffered;
    };
    const uint32_t code = answer();
    // Never the content: some requests carry credentials.
    Util::Log::Write(Util::Log::Detail, u"RoomServer", u"uid=%llu %s code=%lu", user.Uid(),
                     Catalogue::CommandName(command), code);
    return code;
}
