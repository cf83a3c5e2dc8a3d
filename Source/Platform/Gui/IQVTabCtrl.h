#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Gui/IQVLabel.h"

struct QVTabCtrlState;

// Makes the page of a tab when it is shown for the first time. Several may be asked; the first page wins.
struct IQVTabPageFactory final : EventSet<IQVTabPageFactory>
{
    static constexpr GUID iid = "{368F455F-95C0-46BD-A528-8892CFCA6113}"_guid;

    Event<IQVLabel* /*tab*/, IQVElement* /*parent*/, ComPtr<IQVElement>* /*page*/> OnCreatePage;
};

// A strip of tabs, which are labels, and the place of their pages.
struct IQVTabCtrl : ComExtension<IQVTabCtrl, IQVControl>
{
    static constexpr GUID iid = "{7E004DA4-85E2-4E73-A502-8C6B1C1FEC83}"_guid;

    IQVTabCtrl();
    ~IQVTabCtrl() override;

    void SetPageContainer(IQVFrame* container);
    void AddPageFactory(IQVTabPageFactory* factory);
    // Raises no event.
    void SelectTab(int32_t index);
    ComPtr<IQVLabel> GetSelectedTab() const;

private:
    const std::unique_ptr<QVTabCtrlState> m_tabs;
};
