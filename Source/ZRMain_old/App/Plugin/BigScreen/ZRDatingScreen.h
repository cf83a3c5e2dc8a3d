#pragma once

#include "ZRMain_old/App/Plugin/BigScreen/IZRDatingBasePage.h"

#include <array>

// Shows the page of the current stage. The page is chosen by the stage's number and not by the class of its
// object: the room's host gets the object of the result stage already while the guests choose.
class ZRDatingScreen : public ComExtension<ZRDatingScreen, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{8876172A-A0BB-480F-83A9-8F3A0A15699C}"_guid;
    static constexpr GUID iid = "{50AAF274-E74B-4F84-B6E4-C14DD3808CD6}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetDatingList(IZRDatingList* seats) { m_seats = seats; }
    // The same stage again starts its page anew. A number that is no stage is ignored.
    void OnStageChange(ZRDatingStage stageNo, IZRDatingStage* stage);

private:
    // The page is built when it is first needed; null if that fails.
    ComPtr<IZRDatingBasePage> GetPage(ZRDatingStage stageNo);
    ComPtr<IZRDatingBasePage> BuildPage(ZRDatingStage stageNo);

    ComPtr<IZRDatingList> m_seats;
    std::array<ComPtr<IZRDatingBasePage>, 4> m_pages; // by stage number
    ComPtr<IZRDatingBasePage> m_currentPage;
};
