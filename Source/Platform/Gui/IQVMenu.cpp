#include "Platform/Gui/IQVMenu.h"

#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Window.h"

IQVMenuItem::IQVMenuItem() { QVNode::Of(*this).SetKind(u"MenuItem"); }

void IQVMenuItem::SetTicked(bool ticked) { QVNode::Of(*this).SetState(QVLooks::Chosen, ticked); }

void IQVMenuItem::OnClick()
{
    const ComPtr<IQVElement> held = this;
    const ComPtr<IQVMenu> menu = Query<IQVMenu>(GetOwnerWin());
    Fire(QVEvent::MenuItemClick);
    if (!menu)
        return;
    const auto data = Make<IKZData>();
    data->Set("name", GetName());
    data->Set("item", this);
    menu->Hide();
    menu->Fire(QVEvent::Click, data);
    menu->Close();
}

namespace
{
// The space above the first item and below the last.
constexpr int32_t edge = 6;
} // namespace

IQVMenu::IQVMenu()
{
    QVNode::Of(*this).SetKind(u"Menu");
    m_items->SetMargins(0, edge, 0, edge);
    m_items->Create(this);
    QVWindow::Of(*this).leaving = QVWindow::Leaving::Closes;
}

ComPtr<IQVMenuItem> IQVMenu::AddItem(std::u16string_view name, std::u16string_view text)
{
    const auto item = Make<IQVMenuItem>();
    item->SetName(name);
    item->SetText(text);
    item->SetAnchor(u"TOPLEFT,RIGHT");
    item->Create(m_items);
    return item;
}

void IQVMenu::Popup(POINT screen, IQVElement* owner)
{
    const auto window = owner ? owner->GetOwnerWin() : nullptr;
    SetOwner(window);
    m_listener.OnDestroyed(owner, [this] { Close(); });
    // The menu may open a pixel beside the pointer. Without this, the element under the pointer would stay
    // hovered, and show its tooltip over the menu.
    if (window)
        QVWindow::Of(*window).OnScreen().input.Leave();
    QVWindow::Of(*this).ShowAt(screen);
}

bool IQVMenu::Act(QVMessage& message)
{
    if (message.number == QVMsg::KeyDown && (message.key == QVKey::Up || message.key == QVKey::Down))
        return QVWindow::Of(*this).input.MoveFocus(message.key == QVKey::Down);
    // A click beside the items must not raise the menu's Click, which tells that an item was chosen.
    return message.number == QVMsg::LeftClick || IQVPopupWin::Act(message);
}
