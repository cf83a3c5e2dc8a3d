#pragma once

#include "Server/Feature.h"

#include <deque>

namespace Server
{
// Sees to it that the simulated people have something to show on the big screen: who speaks when, what their
// cards hold, how a round ends, and now and then many gifts at once. What clients choose is never touched.
class BigScreenFeature final : public Feature
{
public:
    using Feature::Feature;

    void OnStage(Room& room) override;
    void Play(Crowd& crowd) override;
    bool HoldsStage(Crowd& crowd) override;

private:
    // The guests on these seats speak for so many seconds; without any seats, the host does.
    struct Turn
    {
        std::vector<int32_t> seats;
        int64_t seconds;
    };
    struct Evening
    {
        std::deque<Turn> turns; // the first one is under way
        int64_t secondsInTurn = 0;
        size_t rounds = 0; // in which the choosing has begun
    };

    static std::deque<Turn> PlanTurns(Crowd& crowd);
    void LetGuestsSpeak(Crowd& crowd, Evening& evening);
    void Introduce(Crowd& crowd, User& guest);
    void ShowerWithGifts(Crowd& crowd);

    std::map<uint32_t, Evening> m_evenings; // by room id
};
} // namespace Server
