#pragma once

#include "Platform/Core/EventSource.h"
#include "ZRMain_old/App/Include/IZRDatingStage.h"
#include "ZRMain_old/App/Plugin/BigScreen/IZRDatingBasePage.h"

#include <deque>
#include <set>

struct IZRUser;
class ZRLoverPairAniItem;

// Shows each couple in turn, and then the list of them all; or that there is none.
class ZRDatingResultPage : public ZRDatingBasePageImpl<ZRDatingResultPage>
{
public:
    static constexpr GUID clsid = "{2A85217F-B1BA-4DE6-BEB4-93BEE4925570}"_guid;
    static constexpr GUID iid = "{CDC0F94A-2CCB-4E59-BD1E-E387D44A61AE}"_guid;

    ZRDatingResultPage();
    ~ZRDatingResultPage() override;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // The element in which the couples are animated. Without it, they are listed at once.
    void SetAniContainer(IQVElement* container) { m_aniContainer = container; }

    void OnStageChange(IZRDatingList* seats, IZRDatingStage* stage) override;
    void OnStageLeave() override;

protected:
    void OnDestroy() override { OnStageLeave(); }

private:
    struct Pair
    {
        ComPtr<IZRUser> man;
        ComPtr<IZRUser> woman;

        bool operator==(const Pair&) const = default;
    };

    void OnLoverChoiceChange(IZRSeat* chooser, IZRSeat* chosen, bool isPair);
    void ShowResult(const Pair& pair);
    void PlayNext();
    void OnAniDone();
    void ShowResultList();

    ComPtr<IQVElement> m_aniContainer;
    ComPtr<IQVElement> m_defaultImage;
    ComPtr<IQVElement> m_failTip;
    ComPtr<IQVElement> m_resultList;

    std::vector<Pair> m_pairs;
    std::deque<ComPtr<ZRLoverPairAniItem>> m_queue; // the first one plays
    // The men whose couples have come since the queue was last empty. The stage reports each couple twice,
    // once for each seat.
    std::set<IZRUser*> m_shownChoosers;
    bool m_hasStageBefore = false;
    EventSink<IZRStageShowResultEvt> m_stageEvents;
};
