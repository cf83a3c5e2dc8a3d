#pragma once

#include "ZRMain_old/App/Plugin/BigScreen/IZRDatingBasePage.h"

#include <array>

// Shows the page of the current stage. It goes by the stage's number, never by the kind of its object: the
// host has that of the result already while the guests choose.
class ZRDatingScreen : public ComExtension<ZRDatingScreen, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{8876172A-A0BB-480F-83A9-8F3A0A15699C}"_guid;
    static constexpr GUID iid = "{50AAF274-E74B-4F84-B6E4-C14DD3808CD6}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetDatingList(IZRDatingList* seats) { m_seats = seats; }
    // The same stage again begins anew; a number that is no stage changes nothing.
    void OnStageChange(ZRDatingStage stageNo, IZRDatingStage* stage);

private:
    // Built when it is first needed; null when it cannot be.
    ComPtr<IZRDatingBasePage> GetPage(ZRDatingStage stageNo);
    ComPtr<IZRDatingBasePage> BuildPage(ZRDatingStage stageNo);

    ComPtr<IZRDatingList> m_seats;
    std::array<ComPtr<IZRDatingBasePage>, 4> m_pages; // by stage number
    ComPtr<IZRDatingBasePage> m_currentPage;
};
