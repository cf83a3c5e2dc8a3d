#pragma once

#include "Host/Services/HostLog.h"
#include "Tests/Fixtures/WholeProgram.h"
#include "Tests/Platform/OwnFolder.h"

#include <benchmark/benchmark.h>

// The program with its log, at a first visit, once its user has put guides and offers away.
struct Evening
{
    explicit Evening(const HostSettings& settings = {}, bool hasPages = true) : program(settings)
    {
        WholeProgram::LeavePagesEmpty(!hasPages);
        if (!program.ClearTheWay())
            throw std::runtime_error("the room does not come, or stays covered");
    }

    static HostSettings In(uint32_t room, uint32_t people = Server::Settings().people)
    {
        HostSettings settings;
        settings.room = room;
        settings.server.people = people;
        return settings;
    }

    bool PlaysAWindowMovie() const
    {
        constexpr std::u16string_view stages[] = {u"GiftAnmFrame", u"HandAnmFrame",
                                                  u"PeeragesEntranceAnmFrame", u"PeeragesUpgradeAnmFrame"};
        if (m_stages.empty())
            for (const auto name : stages)
                m_stages.push_back(program.window->FindByName(name));
        return !std::ranges::all_of(m_stages, &IQVElement::IsHidden);
    }

    const OwnFolder folder;
    const HostLog log;
    WholeProgram program;

private:
    mutable std::vector<ComPtr<IQVElement>> m_stages;
};

inline void Once(benchmark::internal::Benchmark* benchmark)
{
    benchmark->Iterations(1)->Unit(benchmark::kSecond);
}
