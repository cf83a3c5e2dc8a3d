#include "ZRMain_old/App/Plugin/SignInActivity/SignInWindow.h"

#include "Platform/Core/Log.h"
#include "Platform/Gui/Layout.h"

SignInWindow::~SignInWindow()
{
    if (const auto window = m_window)
        window->Destroy();
}

ComPtr<IQVWin> SignInWindow::Build(IQVWin* host, std::u16string_view layout)
{
    if (m_window || !host)
        return nullptr;
    const auto window = Util::QV::CreateElementByXtml<IQVWin>(layout, host);
    const auto button = window ? window->FindByName(u"BtnClose") : nullptr;
    if (!button)
    {
        Util::Log::Write(Util::Log::Failure, u"SignInActivity", u"no window with BtnClose in %s", layout);
        if (window)
            window->Destroy();
        return nullptr;
    }
    m_host = host;
    m_window = window;
    m_listener.On(button, QVEvent::Click, [this] { Close(); });
    if (onClosed)
        m_listener.On(window, QVEvent::Closed, onClosed);
    m_listener.OnDestroyed(window, [this] { Forget(); });
    for (const uint32_t message : {QVMsg::Moved, QVMsg::Sized})
        m_listener.OnMessage(host, message, [this](QVMessage&) { UpdatePosition(); });
    return window;
}

void SignInWindow::Show()
{
    UpdatePosition();
    m_window->Show();
}

void SignInWindow::Resize(SIZE size)
{
    // The window stays within the room, or its close button could not be reached.
    const SIZE room = m_host->GetSize();
    m_window->SetSize(std::min(size.cx, room.cx), std::min(size.cy, room.cy));
    UpdatePosition();
}

void SignInWindow::Close()
{
    if (const auto window = m_window)
        window->Close();
}

void SignInWindow::UpdatePosition()
{
    const bool liesInHost = m_window->GetParent();
    const POINT corner =
        m_place(liesInHost ? m_host->GetRectInWindow() : m_host->GetRect(), m_window->GetSize());
    m_window->SetPos(corner.x, corner.y);
}

void SignInWindow::Forget()
{
    m_listener.LeaveAll();
    m_window = nullptr;
    m_host = nullptr;
}
