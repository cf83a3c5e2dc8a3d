#include "Host/HostWindow.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/Layout.h"
#include "ZRMain_old/App/Include/IZRMainWnd.h"

HostWindow::HostWindow()
{
    Create(nullptr);
    Util::QV::FillElementByXtml(u"platformxtml:Host.xml|HostWnd", this);
    Centre();
}

void HostWindow::SetMainWnd(IZRMainWnd* window)
{
    window->SetParent(this);
    window->SetMargins(0, 0, 0, 0);
    window->SetFillParent(true);
}

void HostWindow::ShowUserCount(uint32_t count)
{
    if (const auto label = FindByName<IQVLabel>(u"UserCount"))
        label->SetText(Format(KZLoadString(u"UserCount", u"host"), count));
}

void HostWindow::ShowStatus(std::u16string_view text, std::function<void()> tryAgain)
{
    if (const auto label = FindByName<IQVLabel>(u"Status"))
        label->SetText(text);
    const auto button = FindByName<IQVButton>(u"TryAgain");
    if (!button)
        return;
    button->SetHidden(!tryAgain);
    m_listener.Leave(button);
    if (tryAgain)
        m_listener.On(button, QVEvent::Click, tryAgain);
}
