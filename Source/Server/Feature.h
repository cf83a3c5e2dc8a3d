#pragma once

#include "Server/Crowd.h"
#include "Server/Handler.h"
#include "Server/RoomServer.h"

namespace Server
{
// What somebody has given to somebody else.
struct Present
{
    User& giver;
    User& receiver;
    uint64_t worth; // in beans, whether bought or taken from the stock; a free flower counts as one
    uint32_t giftId = 0;
    uint32_t count = 1;
};

// One feature of the server: a folder under Features/, and a line in FeatureTable.cpp. Its members are its
// state, with a map by room id or uid for what each room or user has. Its constructor names the commands and
// web addresses that it answers, and it overrides what concerns it.
//
//     LotteryFeature::LotteryFeature(RoomServer& server) : Feature(server)
//     {
//         Answer(Command::GetUserDrawlotteryConfig, &LotteryFeature::GetEntrance);
//         Serve(Web::Post, "/activity/lottery/draw", &LotteryFeature::Draw);
//     }
//
// A feature calls another as m_server.Get<ChatFeature>().Say(…), and tells all of them, in the order of the
// table, as m_server.Tell(&Feature::OnGift, room, gift).
class Feature
{
public:
    explicit Feature(RoomServer& server) : m_server(server) {}
    virtual ~Feature() = default;
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    // What has happened in a room, whoever did it. What is pushed now reaches a newcomer, but no leaver.
    virtual void OnEnter(Room&, User&) {}
    virtual void OnLeave(Room&, User&) {}
    virtual void OnStandUp(Room&, User&) {}
    virtual void OnStage(Room&) {}
    virtual void OnCouple(Room&, User& /*man*/, User& /*woman*/) {}
    virtual void OnGift(Room&, const Present&) {}
    // On whatever; the beans have left the wallet.
    virtual void OnSpend(User&, uint64_t /*beans*/) {}

    // What a simulated person, a room with its people, and the user of the demo start with.
    virtual void PreparePerson(Crowd&, User&) {}
    virtual void PrepareRoom(Crowd&) {}
    virtual void PrepareUser(User&) {}
    // What the simulated people do in this second.
    virtual void Play(Crowd&) {}
    // The simulated host wants to end the stage, and asks every second until no feature says true.
    virtual bool HoldsStage(Crowd&) { return false; }

protected:
    // By a function as Handler.h tells, which is a member when it needs the feature's state.
    template <class Request, class Reply, class Function>
    void Answer(const CommandOf<Request, Reply>& command, Function function)
    {
        m_server.AddHandler(command, ToHandler(command, Bind(function)));
    }
    // The same for a function as Web.h tells.
    template <class Function>
    void Serve(Web::Method method, std::string path, Function function)
    {
        m_server.web.AddRoute(method, std::move(path), Bind(function));
    }

    RoomServer& m_server;

private:
    template <class Result, class... Arguments>
    std::function<Result(Arguments...)> Bind(Result (*function)(Arguments...))
    {
        return function;
    }
    template <class Self, class Result, class... Arguments>
    std::function<Result(Arguments...)> Bind(Result (Self::*function)(Arguments...))
    {
        return std::bind_front(function, static_cast<Self*>(this));
    }
};

// Those of FeatureTable.cpp.
void AddFeatures(RoomServer& server);
} // namespace Server
