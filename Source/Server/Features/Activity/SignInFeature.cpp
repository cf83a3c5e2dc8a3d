#include "Server/Features/Activity/SignInFeature.h"

#include "Server/Features/Wallet/WalletFeature.h"
#include "Server/Today.h"

#include <QJsonArray>
#include <QJsonObject>

namespace Server
{
SignInFeature::SignInFeature(RoomServer& server) : Feature(server)
{
    Serve(Web::Get, "/activity/signin", &SignInFeature::ShowPage);
    Serve(Web::Get, "/activity/signin/today", &SignInFeature::TellState);
    Serve(Web::Post, "/activity/signin/today", &SignInFeature::TakeSignIn);
}

bool SignInFeature::SignIn(const User& user)
{
    Streak& streak = StreakOf(user);
    if (streak.lastDay >= Today() || !m_server.Get<WalletFeature>().Credit(user, rewards[streak.days]))
        return false;
    streak = {Today(), streak.days + 1};
    return true;
}

SignInFeature::Streak& SignInFeature::StreakOf(const User& user)
{
    Streak& streak = m_streaks[user.Uid()];
    const int64_t since = Today() - streak.lastDay;
    if (since > 1 || (since == 1 && streak.days == std::size(rewards)))
        streak.days = 0;
    return streak;
}

Web::Reply SignInFeature::ShowPage(const Web::Request&, User& user)
{
    return Web::Page("Activity/SignIn.html", m_server.Get<WalletFeature>().Describe(user));
}

Web::Reply SignInFeature::TellState(const Web::Request&, User& user)
{
    const Streak& streak = StreakOf(user);
    QJsonArray beans;
    for (const qint64 reward : rewards)
        beans.append(reward);
    return Web::Json({{"rewards", beans},
                      {"days", qint64(streak.days)},
                      {"isDone", streak.lastDay >= Today()},
                      {"balance", qint64(m_server.Get<WalletFeature>().Of(user).balance)}});
}

Web::Reply SignInFeature::TakeSignIn(const Web::Request& request, User& user)
{
    SignIn(user);
    return TellState(request, user);
}
} // namespace Server
