#pragma once

#include "Server/Feature.h"
#include "VUdod_old/Protocol/gift.pb.h"

namespace Server
{
class WalletFeature;

// Gifts, from clients (GiftFeature.cpp) and from simulated people (GiftPlay.cpp), by the same rules.
class GiftFeature final : public Feature
{
public:
    explicit GiftFeature(RoomServer& server);

    // Gives to somebody else who has a seat in the giver's room. What the giver's stock lacks is bought. The
    // room and the other features are told. The answer is an error code, and a refusal changes nothing.
    uint32_t Give(User& giver, User& receiver, uint32_t giftId, uint32_t count,
                  const mavu::love::ComboReq* combo = nullptr);
    // The same for a simulated person, who recharges when that is needed.
    uint32_t Treat(User& person, User& receiver, uint32_t giftId, uint32_t count,
                   const mavu::love::ComboReq* combo = nullptr);

    void PreparePerson(Crowd& crowd, User& user) override;
    void PrepareUser(User& user) override;
    void Play(Crowd& crowd) override;

private:
    uint32_t GetList(Caller& caller, const mavu::love::GetGiftListReq&, mavu::love::GetGiftListRsp& reply);
    uint32_t GetConfig(Caller&, const mavu::love::GetGiftConfigReq&, mavu::love::GetGiftConfigRsp& reply);
    std::string Address(std::string_view path) const;
    uint32_t Send(Visitor& visitor, const mavu::love::SendGiftReq& request, mavu::love::SendGiftRsp& reply);
    void Announce(Room& room, const Present& gift, const mavu::love::ComboReq* combo);

    void GiveGreatGift(Crowd& crowd);
    void PlayCombo(Crowd& crowd, User& person, User& receiver, mavu::love::ComboReq step, size_t stepsLeft);

    WalletFeature& m_wallets;
    uint32_t m_combos = 0;
};
} // namespace Server
