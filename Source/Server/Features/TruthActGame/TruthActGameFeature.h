#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/truthActGame.pb.h"

namespace Server
{
// The truth game: the host sells the right to ask a guest one question. TruthActGameFeature.cpp has the
// rules, which hold for everybody, and TruthActGamePlay.cpp what the simulated people do.
class TruthActGameFeature final : public Feature
{
public:
    explicit TruthActGameFeature(RoomServer& server);

    const mavu::love::TruthActInfo& StateOf(const Room& room) { return GameOf(room).state; }

    // The moves of the host, of a bidder and of the winner. Each gives an error code, and tells the room what
    // has changed.
    uint32_t Operate(Room& room, uint64_t guest, mavu::love::TruthActOp operation);
    uint32_t Bid(Room& room, const User& bidder, uint64_t guest, uint32_t price);
    uint32_t Ask(Room& room, const User& asker, uint64_t guest, const std::string& question);

    void OnLeave(Room& room, User& user) override;
    void OnStandUp(Room& room, User& user) override;
    void OnStage(Room& room) override;
    void Play(Crowd& crowd) override;
    bool HoldsStage(Crowd& crowd) override;

private:
    using Guest = mavu::love::TruthActUser;
    struct Game
    {
        mavu::love::TruthActInfo state;

        // For the simulated people
        std::map<uint64_t, int64_t> secondsInState; // of each guest
        size_t auctions = 0;
        bool hasHostSold = false;       // in this stage
        std::set<uint64_t> soldClients; // by the simulated host

        Guest* Find(uint64_t uid);
        // Null when no auction runs.
        Guest* OnSale();
        void Move(Guest& guest, mavu::love::TruthActUserState next);
    };

    // The commands
    uint32_t GetState(Visitor& visitor, const mavu::love::GetTruthActInfoReq& request,
                      mavu::love::GetTruthActInfoRsp& reply);
    uint32_t SetMode(Visitor& visitor, const mavu::love::SetGameModelReq& request,
                     mavu::love::SetGameModelRsp& reply);
    uint32_t TakeOperation(Visitor& visitor, const mavu::love::AdminTruthActReq& request,
                           mavu::love::GetTruthActInfoRsp& reply);
    uint32_t TakeBid(Visitor& visitor, const mavu::love::AddTruthActPriceReq& request,
                     mavu::love::GetTruthActInfoRsp& reply);
    uint32_t TakeQuestion(Visitor& visitor, const mavu::love::SubmitQuestionReq& request,
                          mavu::love::SubmitQuestionRsp& reply);

    // The rules
    Game& GameOf(const Room& room);
    uint32_t PutOnSale(Room& room, uint64_t uid);
    uint32_t Sell(Room& room, Guest& guest);
    void PutOnScreen(Room& room, uint64_t uid);
    void Announce(const Room& room);
    static bool IsTimeUp(const Guest& guest);

    // The simulated people
    void LetPeopleBid(Crowd& crowd, const Guest& guest);
    void LetPeopleTalk(Crowd& crowd, const Guest& guest, int64_t seconds);
    void Open(Crowd& crowd);
    void Lead(Crowd& crowd, Guest& guest, int64_t seconds);

    std::map<uint32_t, Game> m_games; // by room id
};
} // namespace Server
