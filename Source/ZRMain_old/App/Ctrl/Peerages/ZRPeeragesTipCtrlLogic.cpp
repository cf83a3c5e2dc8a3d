#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrlLogic.h"

#include "Platform/Gui/Dpi.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

using namespace Util::QV::DPI;

namespace
{
constexpr char16_t tipName[] = u"09A2EE4B-2A3B-4321-AA09-41F6B3C5A62A";
// The tip's distance from the badge's bottom left corner.
constexpr POINT offset{4, -8};

ComPtr<IZRPeeragesTipCtrl> GetTipIn(IQVElement& place)
{
    if (const auto tip = place.FindByName<IZRPeeragesTipCtrl>(tipName))
        return tip;
    const auto tip = Make<ZRPeeragesTipCtrl>();
    if (FAILED(tip->Create(&place)))
        return nullptr;
    tip->SetName(tipName);
    return tip;
}
} // namespace

bool ZRPeeragesTipCtrlLogic::Init(IQVImage* badge, const ZRPeeragesInfo& peerage, bool isOwn,
                                  bool hasOwnWindow)
{
    if (!badge)
        return false;
    const std::u16string picture = peerage.GetIconPath();
    if (badge != GetAnchorElement().Get() || peerage != m_peerage || isOwn != m_isOwn)
    {
        Hide();
        badge->SetPicture(picture);
    }
    m_peerage = peerage;
    m_isOwn = isOwn;
    m_hasOwnWindow = hasOwnWindow;
    badge->SetHidden(picture.empty());
    SetTriggerElement(badge);
    return !picture.empty();
}

ComPtr<IQVFrame> ZRPeeragesTipCtrlLogic::CreateFrame()
{
    const auto badge = GetAnchorElement();
    const auto place = badge && !badge->IsHidden() ? GetPlaceOfTip(badge) : nullptr;
    const auto tip = place ? GetTipIn(*place) : nullptr;
    if (!tip)
        return nullptr;
    tip->SetPlugin(m_plugin.Lock());
    tip->SetInfo(m_peerage, m_isOwn);

    // The tip closes with the badge: when the badge is destroyed, or hidden with one of its parents.
    m_listener.LeaveAll();
    m_listener.OnDestroyed(badge, [this] { TakeDown(); });
    for (auto element = badge; element; element = element->GetParent())
        m_listener.OnMessage(element, QVMsg::Sized,
                             [this, element = element.Get()](QVMessage&)
                             {
                                 if (element->IsHidden())
                                     Hide();
                             });
    if (m_hasOwnWindow)
        return m_window;
    return tip;
}

ComPtr<IQVElement> ZRPeeragesTipCtrlLogic::GetPlaceOfTip(IQVElement* badge)
{
    const auto owner = badge->GetOwnerWin();
    if (!m_hasOwnWindow)
    {
        const auto room = ZRAppUtil::GetMainFrame(badge);
        return room ? room : ComPtr<IQVElement>(owner);
    }
    if (owner && (!m_window || m_window->IsDestroyed()))
        m_window =
            Util::QV::CreateElementByXtml<IQVWin>(u"platformxtml_old:Profile.xml|PeeragesTipWindow", owner);
    return m_window;
}

void ZRPeeragesTipCtrlLogic::TakeDown()
{
    Hide();
    if (const auto window = std::exchange(m_window, nullptr))
        window->Destroy();
}

// The tip appears under the badge; or above it, or further left, where it would leave the badge's window.
void ZRPeeragesTipCtrlLogic::ShowFrame(IQVFrame* frame)
{
    const RECT badge = GetAnchorElement()->GetScreenRect();
    const RECT area = GetAnchorElement()->GetOwnerWin()->GetScreenRect();
    if (!m_hasOwnWindow)
        frame->SetHidden(false);
    const RECT tip = frame->GetScreenRect();
    const int32_t below = badge.bottom + ScaleY(offset.y);
    frame->MoveToScreen(std::min(badge.left + ScaleX(offset.x), area.right - tip.Width()),
                        below + tip.Height() <= area.bottom ? below
                                                            : badge.top - ScaleY(offset.y) - tip.Height());
    frame->SetHidden(false);
}
