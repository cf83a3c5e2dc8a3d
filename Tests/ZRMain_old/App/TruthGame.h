#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"

#include <map>

// A game that writes down what it is told.
struct TruthGame final : ComClass<IZRTruthActGameMgr>
{
    void CalcServerAndLocalTimeOffset(uint64_t) override {}
    void ChangeScreenMode(int32_t) override {}
    void SetBalance(uint32_t told) override { balance = told; }
    void SetBalanceCallback(IZRTruthBalanceEvt* sink) override { callback = sink; }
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
    uint32_t balance = 0;
    ComPtr<IZRTruthBalanceEvt> callback;
    std::map<uint64_t, ZRTruthState> states;
    std::vector<std::string> calls;
};
