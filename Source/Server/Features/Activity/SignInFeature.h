#pragma once

#include "Server/Feature.h"

namespace Server
{
// The daily sign-in. Seven days in a row pay more and more; after the seventh, or after a gap, a new streak
// begins.
class SignInFeature final : public Feature
{
public:
    static constexpr uint32_t rewards[] = {5, 5, 10, 10, 20, 20, 50}; // beans

    explicit SignInFeature(RoomServer& server);

    // False, and nothing is paid, for a second time on one day.
    bool SignIn(const User& user);

private:
    struct Streak
    {
        int64_t lastDay = 0;
        uint32_t days = 0;
    };

    // The user's streak as it stands today.
    Streak& StreakOf(const User& user);
    Web::Reply ShowPage(const Web::Request&, User& user);
    Web::Reply TellState(const Web::Request&, User& user);
    Web::Reply TakeSignIn(const Web::Request& request, User& user);

    std::map<uint64_t, Streak> m_streaks; // by uid
};
} // namespace Server
