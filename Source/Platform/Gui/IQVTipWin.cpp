#include "Platform/Gui/IQVTipWin.h"

#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/Window.h"

IQVTipWin::IQVTipWin() { QVWindow::Of(*this).kind = QVWindow::Kind::Tip; }

void IQVTipWin::ShowAt(IQVElement* element, std::u16string_view text, uint32_t milliseconds)
{
    const RECT place = element->GetScreenRect();
    ShowAt({place.left, place.bottom}, element, text, milliseconds);
}

void IQVTipWin::ShowAt(POINT screen, IQVElement* owner, std::u16string_view text, uint32_t milliseconds)
{
    constexpr int32_t widest = 320;
    constexpr int32_t tallest = 200; // a page's tip must not reach the title that names its server
    SetOwner(owner ? owner->GetOwnerWin() : nullptr);
    const auto label = Make<IQVLabel>();
    label->SetStyle(u"Tooltip");
    label->SetTextWidth(widest);
    label->SetText(text);
    RemoveAllChildren();
    label->Create(this);
    if (const SIZE size = label->GetSize(); size.cy > tallest)
        label->SetSize(size.cx, tallest);
    QVWindow::Of(*this).ShowAt(screen, false);
    m_timer.SetTimeout(milliseconds);
}

IQVBubbleWin::IQVBubbleWin()
{
    QVWindow::Of(*this).kind = QVWindow::Kind::Tip;
    QVWindow::Of(*this).leaving = QVWindow::Leaving::Closes;
}

void IQVBubbleWin::ShowAt(POINT screen, IQVElement* owner)
{
    constexpr uint64_t time = 3000;
    SetOwner(owner ? owner->GetOwnerWin() : nullptr);
    QVWindow::Of(*this).ShowAt(screen, false);
    m_timer.SetTimeout(time);
}
