#pragma once

#include "Server/Connection.h"

#include <random>

// A server behind a bad line. Each client has to get over it.
class NoisyServer final : public IRoomServer
{
public:
    enum Noise
    {
        None,
        LostOrLate, // messages are also repeated and cut short, but never hold what nobody said
        Damaged
    };

    NoisyServer(IRoomServer& behind, uint32_t seed) : m_behind(behind), m_random(seed) {}

    std::unique_ptr<ServerConnection> Connect(uint64_t uid, IServerClient& client) override;

    Noise noise = None;

private:
    class Line;

    size_t Below(size_t limit) { return m_random() % limit; }

    IRoomServer& m_behind;
    std::mt19937 m_random;
};
