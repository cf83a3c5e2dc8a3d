#pragma once

#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGameMgr.h"

#include <map>

// A truth game whose state the test sets. It writes down the calls that it gets.
struct TruthGame final : ZRTruthActGameMgr
{
    int32_t GetScreenMode() override { return mode; }
    bool IsTruthActGameRunning() override { return !states.empty(); }
    ZRTruthState GetUserState(uint64_t uid) override
    {
        const auto found = states.find(uid);
        return found == states.end() ? ZRTruthState::None : found->second;
    }
    uint64_t GetNowUid() override { return nowUid; }
    void SetTruthGameMode(int32_t wanted) override { calls.push_back("mode " + std::to_string(wanted)); }
    void AdminTruthAct(uint64_t uid, ZRTruthOperation operation) override
    {
        calls.push_back(std::to_string(uid) + " " + std::to_string(int(operation)));
    }

    int32_t mode = ZRTruthScreenMode::Truth;
    uint64_t nowUid = 0;
    std::map<uint64_t, ZRTruthState> states;
    std::vector<std::string> calls;
};
