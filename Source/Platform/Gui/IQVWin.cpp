#include "Platform/Gui/IQVWin.h"

#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Values.h"
#include "Platform/Gui/Private/Window.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWindow>

namespace
{
QVCursor CursorOf(Qt::Edges edges)
{
    const bool isAcross = edges & (Qt::LeftEdge | Qt::RightEdge);
    const bool isDown = edges & (Qt::TopEdge | Qt::BottomEdge);
    if (isAcross != isDown)
        return isAcross ? QVCursor::SizeHorizontal : QVCursor::SizeVertical;
    const bool isFalling = edges == (Qt::TopEdge | Qt::LeftEdge) || edges == (Qt::BottomEdge | Qt::RightEdge);
    return isFalling ? QVCursor::SizeFalling : QVCursor::SizeRising;
}
} // namespace

IQVWin::IQVWin() : m_window(std::make_unique<QVWindow>(*this)) { QVNode::Of(*this).window = m_window.get(); }
IQVWin::~IQVWin()
{
    for (const auto& window : std::exchange(m_window->owned, {}))
        window->Destroy();
    QVNode::Of(*this).window = nullptr;
}

HRESULT IQVWin::Create(IQVElement* parent, IKZData*)
{
    SetOwner(parent ? parent->GetOwnerWin() : nullptr);
    QVNode::Of(*this).Relayout();
    return S_OK;
}

bool IQVWin::Close(int32_t result)
{
    m_window->result = result;
    return IQVControl::Close(result);
}

void IQVWin::Show(bool activate)
{
    QVNode::Of(*this).hidden = false;
    m_window->Show(activate);
}
void IQVWin::Hide() { SetHidden(true); }
bool IQVWin::IsShown() const { return m_window->IsShown(); }
int32_t IQVWin::ShowModal(IQVWin* owner)
{
    if (owner)
        SetOwner(owner);
    Show();
    return m_window->RunModal();
}

void IQVWin::SetOwner(IQVWin* owner)
{
    const ComPtr<IQVWin> held = this;
    if (m_window->owner)
        std::erase_if(m_window->owner->owned, [this](auto& window) { return window.Get() == this; });
    m_window->owner = owner ? owner->m_window.get() : nullptr;
    if (owner)
        owner->m_window->owned.push_back(this);
}
ComPtr<IQVWin> IQVWin::GetOwner() const { return m_window->owner ? &m_window->owner->element : nullptr; }

void IQVWin::Centre()
{
    const QScreen* const screen = QGuiApplication::primaryScreen();
    const QRect all = screen ? screen->availableGeometry() : QRect();
    const ComPtr<IQVWin> owner = GetOwner();
    const RECT over =
        owner ? owner->GetScreenRect() : RECT{all.left(), all.top(), all.right() + 1, all.bottom() + 1};
    const RECT now = GetScreenRect();
    MoveToScreen(over.left + (over.Width() - now.Width()) / 2, over.top + (over.Height() - now.Height()) / 2);
}

void IQVWin::Raise()
{
    if (QVSurface* const surface = m_window->Surface())
        surface->raise();
}
void IQVWin::Activate()
{
    if (QVSurface* const surface = m_window->Surface())
        surface->activateWindow();
}
void IQVWin::Minimize()
{
    if (QVSurface* const surface = m_window->Surface())
        surface->showMinimized();
}
void IQVWin::Maximize()
{
    if (QVSurface* const surface = m_window->Surface())
        surface->showMaximized();
}
void IQVWin::Restore()
{
    if (QVSurface* const surface = m_window->Surface())
        surface->showNormal();
}
bool IQVWin::IsMaximized() const { return m_window->Surface() && m_window->Surface()->isMaximized(); }
void IQVWin::SetClickThrough(bool through)
{
    if (QVSurface* const surface = m_window->Surface())
        surface->setWindowFlag(Qt::WindowTransparentForInput, through);
}

void IQVWin::SetCaption(std::u16string_view text)
{
    m_window->caption = text;
    if (QVSurface* const surface = m_window->Surface())
        surface->setWindowTitle(QString::fromStdU16String(m_window->caption));
}
std::u16string IQVWin::GetCaption() const { return m_window->caption; }
RECT IQVWin::GetCaptionRect() const { return {0, 0, GetSize().cx, m_window->captionHeight}; }

bool IQVWin::SetAttribute(std::string_view name, std::u16string_view value)
{
    const auto number = QVValues::Number(value);
    if (name == "caption" && number)
        return m_window->captionHeight = *number, true;
    return name != "caption" && IQVControl::SetAttribute(name, value);
}

bool IQVWin::Act(QVMessage& message)
{
    // The system moves and sizes windows; here it learns where they are taken.
    const Qt::Edges edges = m_window->EdgesAt(message.point);
    if (message.number == QVMsg::Cursor && edges)
        return message.cursor = CursorOf(edges), true;
    if (message.number == QVMsg::LeftDown && edges)
        return m_window->Surface()->windowHandle()->startSystemResize(edges);
    if (message.number == QVMsg::LeftDown && m_window->IsCaption(message.point))
        return m_window->Surface()->windowHandle()->startSystemMove();
    constexpr uint32_t escapeKey = 27;
    if (message.number != QVMsg::KeyDown || message.key != escapeKey)
        return IQVControl::Act(message);
    if (m_window->leaving != QVWindow::Leaving::Stays)
        m_window->HidePopup();
    else if (m_window->IsModal())
        Close();
    return true;
}

void IQVPopupWin::SetAutoHide(bool hide)
{
    QVWindow::Of(*this).leaving = hide ? QVWindow::Leaving::Hides : QVWindow::Leaving::Stays;
}

IQVStandardWin::IQVStandardWin() { QVWindow::Of(*this).kind = QVWindow::Kind::Standard; }
