#include "Platform/Gui/IQVTabCtrl.h"

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Painter.h"

namespace
{
constexpr int32_t lineLength = 20;
constexpr int32_t lineWidth = 3;
} // namespace

IQVTabCtrl::IQVTabCtrl()
{
    QVNode::Of(*this).SetKind(u"TabCtrl");
    SetOrient(u"H");
}

void IQVTabCtrl::SetPageContainer(IQVFrame* container)
{
    m_container = container;
    ShowPage();
}
void IQVTabCtrl::AddPageFactory(IQVTabPageFactory* factory) { m_factories.push_back(factory); }
void IQVTabCtrl::RemovePageFactory(IQVTabPageFactory* factory)
{
    std::erase_if(m_factories, [=](const auto& each) { return each.Get() == factory; });
}

void IQVTabCtrl::SelectTab(int32_t index)
{
    for (const auto& child : GetChildren())
        if (const auto tab = Query<IQVLabel>(child); tab && index-- == 0)
            return Select(tab);
}

void IQVTabCtrl::Select(IQVLabel* tab)
{
    if (m_selected)
        QVNode::Of(*m_selected).SetState(QVLooks::Chosen, false);
    m_selected = tab;
    Redraw();
    QVNode::Of(*tab).SetState(QVLooks::Chosen, true);
    ShowPage();
}

void IQVTabCtrl::ShowPage()
{
    if (!m_selected || !m_container)
        return;
    if (const auto page = m_pages[m_selected]; !page || page->IsDestroyed())
        m_pages[m_selected] = CreatePage();
    for (const auto& [tab, page] : m_pages)
        if (page)
            page->SetHidden(tab != m_selected);
}

ComPtr<IQVElement> IQVTabCtrl::CreatePage()
{
    const ComPtr<IQVTabCtrl> held = this;
    const auto factories = m_factories;
    for (const auto& factory : factories)
    {
        ComPtr<IQVElement> page;
        Call(factory.Get(), &IQVTabPageFactory::OnCreatePage, m_selected.Get(), m_container.Get(), &page);
        if (page)
            return page;
    }
    return nullptr;
}

// Tabs take clicks, whether somebody listens to them or not.
void IQVTabCtrl::ArrangeChildren()
{
    for (const auto& child : GetChildren())
        QVNode::Of(*child).solid = true;
    IQVPanel::ArrangeChildren();
}

// A line under the selected tab.
void IQVTabCtrl::Draw(QVPainter& painter)
{
    if (!m_selected || m_selected->IsHidden())
        return;
    const QVNode& node = QVNode::Of(*this);
    const RECT tab = m_selected->GetRect();
    const int32_t middle = (tab.left + tab.right) / 2;
    const RECT line = Util::QV::DPI::ScaleRECT(
        {middle - lineLength / 2, tab.bottom - lineWidth, middle + lineLength / 2, tab.bottom});
    painter.FillRound(ToQt(line).translated(painter.Box().topLeft()), line.Height() / 2.0,
                      node.looks->In(node.state).color);
}

void IQVTabCtrl::OnMessage(IQVElement* source, QVMessage& message)
{
    IQVPanel::OnMessage(source, message);
    // As on a button: in a title bar, a press on a tab does not begin to move the window.
    if (message.number == QVMsg::LeftDown && source != this)
        message.handled = true;
    if (message.number != QVMsg::LeftClick || source == this)
        return;
    // The click may have hit an element inside the tab, and a handler may have removed that element.
    ComPtr<IQVElement> tab = source;
    while (tab && tab->GetParent() != this)
        tab = tab->GetParent();
    const auto label = Query<IQVLabel>(tab);
    if (!label || label == m_selected)
        return;
    Select(label);
    const auto data = Make<IKZData>();
    data->Set("pTabButton", label);
    Fire(QVEvent::TabChange, data);
}

void IQVTabCtrl::OnDestroy()
{
    m_pages.clear();
    m_factories.clear();
    m_selected = nullptr;
    m_container = nullptr;
    IQVPanel::OnDestroy();
}
