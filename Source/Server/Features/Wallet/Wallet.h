#pragma once

#include <cstdint>
#include <map>
#include <optional>

namespace Server
{
// The free flower grows while its owner is in a room: one in three minutes, until there are nine.
class FlowerBed
{
public:
    static constexpr uint64_t timeOfOne = 180'000;
    static constexpr uint32_t most = 9;

    // How long the flowers have grown, in milliseconds: `timeOfOne` for each that is ready, and the time of
    // the next one so far.
    uint64_t Time() const;
    void SetTime(uint64_t milliseconds);
    uint32_t Count() const { return uint32_t(Time() / timeOfOne); }
    // Picks at most as many flowers as there are.
    void Pick(uint32_t count) { SetTime(Time() - count * timeOfOne); }
    void LetGrow(bool grows);

private:
    uint64_t m_time = 0;
    std::optional<uint64_t> m_growsSince;
};

// All that a user owns. Amounts are beans, which are play money.
struct Wallet
{
    // WalletFeature's Spend and Credit change the balance, and add up what was spent and credited.
    uint32_t balance = 0;
    uint64_t spent = 0;
    uint64_t credited = 0;

    std::map<uint32_t, uint32_t> stock; // by gift id
    FlowerBed flowers;
    bool hasFirstChargeRight = false;
    // The balance at the former pay service, until it is moved.
    uint32_t oldBalance = 0;
    bool isOldBalanceMoved = false;
};
} // namespace Server
