#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/Listener.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

#include <map>

// Two tabs over the gifts of the big screen. The pointer on one drops its ranking down, which stays until the
// pointer has left that half of the screen.
class ZRCharmWealthRankingPlugin : public ComClass<IZRPluginImpl<>>
{
public:
    static constexpr GUID clsid = "{C3CBB5CB-F316-4B40-8B7A-2F47A1A75F61}"_guid;

private:
    void OnInit() override;
    void OnUninit() override;

    void CreateHeadTitle();
    void OnTabEvent(IQVElement& tab, ZRRankingType type, bool hasPointer);
    // Shows one ranking and hides the other; without a type, hides both.
    void ShowRankingList(std::optional<ZRRankingType> shown);
    void RequestIfStale();
    void OnPoll();

    ComPtr<IZRCharmWealthRankingMgr> m_rankings;
    ComPtr<IQVElement> m_container;
    ComPtr<IQVElement> m_headTitle;
    std::map<ZRRankingType, ComPtr<IQVElement>> m_lists;
    std::optional<uint64_t> m_lastRequest;
    QVListener m_listener;
    CKZTimerCallbackPtr m_poll{[this](uint32_t) { OnPoll(); }};
};
