#pragma once

#include "Platform/Gui/IQVTabCtrl.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// A feature that owns a tab of the right panel. Its page is built when the tab is first shown, and gets the
// plugin before it is created; one that cannot be built is dropped, and the next visit tries again.
//
//     class ZRHandsPlugin : public ZRTabPlugin<ZRHandsPage>
//     {
//     public:
//         ZRHandsPlugin() : ZRTabPlugin(u"TB_Hands") {}
//     };
//
// A plugin that overrides OnInit or OnUninit has to call those of this class, too.
template <class Page, class Interface = IZRPlugin>
class ZRTabPlugin : public ComClass<IZRPluginImpl<Interface>>
{
protected:
    explicit ZRTabPlugin(std::u16string_view tabName) : m_tabName(tabName)
    {
        m_factory->OnCreatePage = [this](IQVLabel* tab, IQVElement* parent, ComPtr<IQVElement>* page)
        {
            if (tab->GetName() == m_tabName && CreatePage(parent))
                *page = m_page;
        };
    }

    void OnInit() override
    {
        m_tabs = Query<IQVTabCtrl>(this->GetPluginCenter()->GetRegion(ZRRegion::RightTabCtrl));
        if (m_tabs)
            m_tabs->AddPageFactory(m_factory);
    }
    void OnUninit() override
    {
        if (const auto tabs = std::exchange(m_tabs, nullptr))
            tabs->RemovePageFactory(m_factory);
        if (const auto page = std::exchange(m_page, nullptr))
            page->Destroy();
    }
    virtual void OnPageCreated() {}

    // Null before Init and after Uninit.
    ComPtr<IQVLabel> GetTab() const { return m_tabs ? m_tabs->FindByName<IQVLabel>(m_tabName) : nullptr; }
    // Null until the tab has been shown.
    ComPtr<Page> GetPage() const { return m_page; }

private:
    bool CreatePage(IQVElement* parent)
    {
        const auto page = Make<Page>();
        page->SetPlugin(this);
        if (FAILED(page->Create(parent, nullptr)))
            return page->Destroy(), false;
        m_page = page;
        OnPageCreated();
        return true;
    }

    const std::u16string m_tabName;
    ComPtr<IQVTabCtrl> m_tabs;
    ComPtr<Page> m_page;
    SinkPtr<IQVTabPageFactory> m_factory;
};
