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

// A feature of the server has a folder under Features/ and a line in FeatureTable.cpp. Its members are its
// state, with a map by room id or uid for what each room or user has. The constructor names the commands and
// web addresses that the feature answers, and the class overrides the events that it needs.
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

    // Events in a room, whoever caused them. A push from OnEnter also reaches the user who enters; one from
    // OnLeave does not reach the user who leaves.
    virtual void OnEnter(Room&, User&) {}
    virtual void OnLeave(Room&, User&) {}
    virtual void OnStandUp(Room&, User&) {}
    virtual void OnStage(Room&) {}
    virtual void OnCouple(Room&, User& /*man*/, User& /*woman*/) {}
    virtual void OnGift(Room&, const Present&) {}
    // Comes for all spending, whatever it is for; the beans have left the wallet already.
    virtual void OnSpend(User&, uint64_t /*beans*/) {}

    // These set up what a simulated person, a room with its people, and the user of the demo start with.
    virtual void PreparePerson(Crowd&, User&) {}
    virtual void PrepareRoom(Crowd&) {}
    virtual void PrepareUser(User&) {}
    // What the simulated people do in this second.
    virtual void Play(Crowd&) {}
    // Asked every second when the simulated host wants to end the stage, until no feature says true.
    virtual bool HoldsStage(Crowd&) { return false; }

protected:
    // Answers a command by a function as described in Handler.h. It is a member if it needs the feature's
    // state.
    template <class Request, class Reply, class Function>
    void Answer(const CommandOf<Request, Reply>& command, Function function)
    {
        m_server.AddHandler(command, ToHandler(command, Bind(function)));
    }
    // Answers a web address by a function as described in Web.h.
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

// Adds the features of FeatureTable.cpp.
void AddFeatures(RoomServer& server);
} // namespace Server
