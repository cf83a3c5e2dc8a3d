#pragma once

#include "ZRMain_old/App/Include/IZRDatingStage.h"
#include "ZRMain_old/App/Plugin/BigScreen/IZRDatingBasePage.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRPairSubPages.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRVipInfoSubPage.h"

// Shows who is speaking: the card of one guest, or two guests face to face. When nobody speaks, or many do,
// the page shows the host's card.
class ZRSelfIntroPage : public ZRDatingBasePageImpl<ZRSelfIntroPage>
{
public:
    static constexpr GUID clsid = "{5AB6A3C2-8CEE-451A-9C00-4BED5D06A6A3}"_guid;
    static constexpr GUID iid = "{4686815B-3CA2-4E0A-BCA4-6579CB751DC1}"_guid;

    ZRSelfIntroPage();

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void OnStageChange(IZRDatingList* seats, IZRDatingStage* stage) override;
    void OnStageLeave() override;

protected:
    void OnDestroy() override { OnStageLeave(); }

private:
    void OnSelfIntroVipChange(ZRSelfIntroState state, IZRSeat* first, IZRSeat* second);
    // Builds the sub-page when it is first needed.
    template <class SubPage, class... Seats>
    void Show(ComPtr<SubPage>& subPage, Seats... seats);
    void HideSubPage();

    ComPtr<IZRDatingList> m_seats;
    ComPtr<ZRVipInfoSubPage> m_vipInfo;
    ComPtr<ZRDialogSubPage> m_dialog;
    ComPtr<ZRPKSubPage> m_pk;
    ComPtr<IZRDatingBaseSubPage> m_current;
    EventSink<IZRStageSelfIntroEvt> m_stageEvents;
};
