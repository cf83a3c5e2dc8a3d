#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVPanel.h"

#include <map>

// Makes the page of a tab when it is shown for the first time. Several may be asked; the first page wins.
struct IQVTabPageFactory final : EventSet<IQVTabPageFactory>
{
    static constexpr GUID iid = "{368F455F-95C0-46BD-A528-8892CFCA6113}"_guid;

    Event<IQVLabel* /*tab*/, IQVElement* /*parent*/, ComPtr<IQVElement>* /*page*/> OnCreatePage;
};

// A strip of tabs, which are labels, and their pages in a place of their own.
struct IQVTabCtrl : ComExtension<IQVTabCtrl, IQVPanel>
{
    static constexpr GUID iid = "{7E004DA4-85E2-4E73-A502-8C6B1C1FEC83}"_guid;

    IQVTabCtrl();

    void SetPageContainer(IQVFrame* container);
    void AddPageFactory(IQVTabPageFactory* factory);
    void RemovePageFactory(IQVTabPageFactory* factory);
    // Raises no event.
    void SelectTab(int32_t index);
    ComPtr<IQVLabel> GetSelectedTab() const { return m_selected; }

protected:
    void ArrangeChildren() override;
    void Draw(QVPainter& painter) override;
    void OnMessage(IQVElement* source, QVMessage& message) override;
    void OnDestroy() override;

private:
    void Select(IQVLabel* tab);
    void ShowPage();
    ComPtr<IQVElement> CreatePage();

    ComPtr<IQVFrame> m_container;
    std::vector<ComPtr<IQVTabPageFactory>> m_factories;
    std::map<IQVLabel*, ComPtr<IQVElement>> m_pages;
    ComPtr<IQVLabel> m_selected;
};
