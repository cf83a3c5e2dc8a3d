#pragma once

#include "Platform/Gui/IQVTabCtrl.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// In the order of the tabs.
enum class ProfileCardMode : int32_t
{
    AdoreOther = 0,
    AdoreMe = 1,
    Profile = 2
};

// The three tabs of the own card; their pages are the card's.
class ZRSelfProfileTabCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{C54C6902-8042-463F-A03A-F7F3C83D5D04}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|SelfProfileTab", parent)))
            return E_FAIL;
        m_tabs = Find<IQVTabCtrl>(u"SelfProfileTabCtrl");
        return m_tabs && On(m_tabs, QVEvent::TabChange, [this] { OnTabChange(); }) ? S_OK : E_FAIL;
    }
    void SelectTab(ProfileCardMode mode) { m_tabs->SelectTab(int32_t(mode)); }

    // Called when the user has changed the tab.
    std::function<void(ProfileCardMode mode)> onTabChange = [](ProfileCardMode) {};

private:
    void OnTabChange()
    {
        const std::u16string name = m_tabs->GetSelectedTab()->GetName();
        onTabChange(name == u"AdoreMeTabButton"      ? ProfileCardMode::AdoreMe
                    : name == u"AdoreOtherTabButton" ? ProfileCardMode::AdoreOther
                                                     : ProfileCardMode::Profile);
    }

    ComPtr<IQVTabCtrl> m_tabs;
};
