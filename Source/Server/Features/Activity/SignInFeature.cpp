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
    Row& row = RowOf(user);
    if (row.lastDay >= Today() || !m_server.Get<WalletFeature>().Credit(user, rewards[row.days]))
        return false;
    row = {Today(), row.days + 1};
    return true;
}

SignInFeature::Row& SignInFeature::RowOf(const User& user)
{
    Row& row = m_rows[user.Uid()];
    const int64_t since = Today() - row.lastDay;
    if (since > 1 || (since == 1 && row.days == std::size(rewards)))
        row.days = 0;
    return row;
}

Web::Reply SignInFeature::ShowPage(const Web::Request&, User& user)
{
    return Web::Page("Activity/SignIn.html", m_server.Get<WalletFeature>().Describe(user));
}

Web::Reply SignInFeature::TellState(const Web::Request&, User& user)
{
    const Row& row = RowOf(user);
    QJsonArray beans;
    for (const qint64 reward : rewards)
        beans.append(reward);
    return Web::Json({{"rewards", beans},
                      {"days", qint64(row.days)},
                      {"isDone", row.lastDay >= Today()},
                      {"balance", qint64(m_server.Get<WalletFeature>().Of(user).balance)}});
}

Web::Reply SignInFeature::TakeSignIn(const Web::Request& request, User& user)
{
    SignIn(user);
    return TellState(request, user);
}
} // namespace Server
