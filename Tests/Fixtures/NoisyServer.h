#pragma once

#include "Server/Connection.h"

#include <random>
#include <set>

// A server behind a bad line. Requests, replies and pushes meet, now and then, the mishaps that are switched
// on, in the same way for the same seed.
//
//     NoisyServer line{roomServer};
//     server.behind = &line;
//     line.only = {Command::SendGift, Command::GetBalance};
//     line.noise = NoisyServer::Lost | NoisyServer::Swapped;
class NoisyServer final : public IRoomServer
{
public:
    enum Noise : uint32_t
    {
        None = 0,
        Lost = 1 << 0,
        Late = 1 << 1,    // by up to `longestDelay`
        Swapped = 1 << 2, // comes right after the next message, or late if none follows
        Doubled = 1 << 3,
        Unreadable = 1 << 4, // no parser takes it
        Cut = 1 << 5,        // what is left may be readable
        // These may take something out of a message, but put nothing false into it.
        Bad = Lost | Late | Swapped | Doubled | Unreadable | Cut,
        Damaged = 1 << 6, // single bits are wrong
        Unheard = 1 << 7  // a request, which the server never gets; all others strike what it sends
    };
    // Milliseconds; more than a client waits for a reply. After so long without noise, all has arrived.
    static constexpr uint32_t longestDelay = 12'000;

    explicit NoisyServer(IRoomServer& behind, uint32_t seed = 1) : m_behind(behind), m_random(seed) {}

    std::unique_ptr<ServerConnection> Connect(uint64_t uid, IServerClient& client) override;

    uint32_t noise = None;
    size_t oneLostIn = 20; // so many messages; the same for those that are unheard
    // The commands and pushes that it strikes; without any, all.
    std::set<uint32_t> only;

private:
    class Line;

    bool Spares(uint32_t number) const { return !only.empty() && !only.contains(number); }
    size_t Below(size_t limit) { return m_random() % limit; }
    bool Strikes(Noise mishap, size_t oneIn) { return (noise & mishap) && Below(oneIn) == 0; }

    IRoomServer& m_behind;
    std::mt19937 m_random;
};
