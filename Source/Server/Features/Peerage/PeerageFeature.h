#pragma once

#include "Server/Feature.h"

namespace Server
{
// The seven titles that people earn by what they spend in 30 days, and the page that explains them.
class PeerageFeature final : public Feature
{
public:
    explicit PeerageFeature(RoomServer& server);

    // Gives the user the title for that amount. Clients show a lapsed title dimmed.
    void SetSpent(User& user, uint64_t beans, bool isLapsed = false);
    static uint32_t PriceOf(uint32_t level);

    void OnEnter(Room& room, User& user) override;
    void OnSpend(User& user, uint64_t beans) override;
    void PreparePerson(Crowd& crowd, User& user) override;
    void PrepareRoom(Crowd& crowd) override;
    void PrepareUser(User& user) override;
    void Play(Crowd& crowd) override;

private:
    void Ennoble(Crowd& crowd, User& person, uint32_t level, bool isLapsed = false);
    void LetRise(User& peer);

    std::unordered_map<uint64_t, uint64_t> m_spent; // by uid
};
} // namespace Server
