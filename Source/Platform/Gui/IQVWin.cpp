#include "Platform/Gui/IQVWin.h"

#include "Platform/Graphics/Private/QtRect.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/Desktop.h"
#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Values.h"
#include "Platform/Gui/Private/Window.h"

namespace
{
QRect ScreenRectOf(const IQVElement& element)
{
    const RECT place = element.GetScreenRect();
    return ToQt(place);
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
    return m_window->RunModal();
}

void IQVWin::SetOwner(IQVWin* owner) { m_window->SetOwner(owner ? owner->m_window.get() : nullptr); }
ComPtr<IQVWin> IQVWin::GetOwner() const { return m_window->owner ? &m_window->owner->element : nullptr; }

void IQVWin::Centre()
{
    const ComPtr<IQVWin> owner = GetOwner();
    const QRect now = ScreenRectOf(*this);
    const QRect over = owner ? ScreenRectOf(*owner) : QVDesktop::AreaAt(now.center());
    m_window->MoveInsideScreen(
        {over.left() + (over.width() - now.width()) / 2, over.top() + (over.height() - now.height()) / 2},
        over.center());
}

void IQVWin::MoveInsideScreen(POINT screen) { m_window->MoveInsideScreen(screen, {screen.x, screen.y}); }

void IQVWin::FitScreen()
{
    const QSize area = QVDesktop::AreaAt(ScreenRectOf(*this).center()).size();
    if (area.isEmpty())
        return;
    const SIZE smallest = m_window->smallest;
    const int32_t largestDpi =
        std::min(area.width() * 96 / std::max(1, smallest.cx), area.height() * 96 / std::max(1, smallest.cy));
    const SIZE dpi{std::min(ScreenDpi().cx, largestDpi), std::min(ScreenDpi().cy, largestDpi)};
    SetScreenDpi(dpi);
    SetSize(std::min(GetSize().cx, area.width() * 96 / dpi.cx),
            std::min(GetSize().cy, area.height() * 96 / dpi.cy));
    m_window->Surface();
    Centre();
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
void IQVWin::BeginDrag()
{
    QVWindow& window = m_window->OnScreen();
    if (window.IsShown() && window.input.IsPressed())
        window.Surface()->BeginDrag({});
}

void IQVWin::SetCaption(std::u16string_view text)
{
    m_window->caption = text;
    if (QVSurface* const surface = m_window->Surface())
        surface->setWindowTitle(QStringView(m_window->caption).toString());
}
std::u16string IQVWin::GetCaption() const { return m_window->caption; }
RECT IQVWin::GetCaptionRect() const { return {0, 0, GetSize().cx, m_window->titleBar.height}; }

bool IQVWin::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name == "caption")
        return QVValues::Take(QVValues::Number(value),
                              [this](int32_t height) { m_window->titleBar.height = height; });
    if (name == "minsize")
        return QVValues::Take(QVValues::Numbers<2>(value),
                              [this](auto size) {
                                  m_window->smallest = {size[0], size[1]};
                              });
    if (name == "admits")
        return QVValues::Take(QVValues::Flag(value), [this](bool admits) { m_window->admits = admits; });
    if (name == "default")
        return m_window->input.defaultButton = value, true;
    return IQVControl::SetAttribute(name, value);
}

bool IQVWin::Act(QVMessage& message)
{
    if (m_window->titleBar.Act(message))
        return true;
    if (message.number != QVMsg::KeyDown || message.key != QVKey::Escape)
        return IQVControl::Act(message);
    if (m_window->leaving != QVWindow::Leaving::Stays)
        m_window->HidePopup();
    else if (m_window->IsModal() || (m_window->owner && &m_window->OnScreen() == m_window.get()))
        Close();
    return true;
}

void IQVPopupWin::SetAutoHide(bool hide)
{
    QVWindow::Of(*this).leaving = hide ? QVWindow::Leaving::Hides : QVWindow::Leaving::Stays;
}

IQVStandardWin::IQVStandardWin() { QVWindow::Of(*this).kind = QVWindow::Kind::Standard; }
