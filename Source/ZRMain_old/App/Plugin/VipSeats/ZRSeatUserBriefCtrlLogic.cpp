#include "ZRMain_old/App/Plugin/VipSeats/ZRSeatUserBriefCtrlLogic.h"

#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Report.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRUserBriefCtrl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <algorithm>

void ZRSeatUserBriefCtrlLogic::Init(IZRSeatCtrl* control, IZRPlugin* plugin)
{
    m_control = control;
    m_plugin = plugin;
    SetTriggerElement(control->FindByName(u"head"));
}

// All seats of the window share one panel.
ComPtr<IQVFrame> ZRSeatUserBriefCtrlLogic::CreateFrame()
{
    const auto area = ZRAppUtil::GetMainFrame(m_control);
    const auto plugin = m_plugin.Lock();
    if (!area || !plugin || m_control->IsShowingEmotionFace())
        return nullptr;
    auto panel = area->FindByName<IZRUserBriefCtrl>(u"UserBriefCtrl");
    if (!panel)
    {
        panel = Make<ZRUserBriefCtrl>();
        panel->SetPlugin(plugin);
        if (FAILED(panel->Create(area)))
            return nullptr;
    }
    return panel->SetSeat(m_control->GetSeat()) ? panel : nullptr;
}

namespace
{
// Moves the frame so that its head lies over the target, as far as the frame stays in its parent.
void PlaceOver(IQVFrame* frame, IQVElement* head, IQVElement* target)
{
    const auto middle = [](IQVElement* element)
    {
        const RECT place = element->GetRectInWindow();
        return POINT{(place.left + place.right) / 2, (place.top + place.bottom) / 2};
    };
    const POINT from = middle(head);
    const POINT to = middle(target);
    const POINT pos = frame->GetPos();
    const SIZE size = frame->GetSize();
    const SIZE room = frame->GetParent()->GetSize();
    frame->SetPos(std::min(pos.x + to.x - from.x, room.cx - size.cx),
                  std::min(pos.y + to.y - from.y, room.cy - size.cy));
}
} // namespace

void ZRSeatUserBriefCtrlLogic::ShowFrame(IQVFrame* frame)
{
    frame->SetHidden(false);
    if (const auto head = frame->FindByName(u"head"))
        PlaceOver(frame, head, GetAnchorElement());

    const auto room = ZRAppUtil::GetRoom(m_plugin.Lock());
    const auto seat = m_control->GetSeat();
    if (!ZRUtil::Kernel::IsSelfUser(seat->GetUser()))
        ZRUtil::Report::ReportAction(u"mini_home_view", 0, 0, 0, u"lirio_migrate");
    ZRUtil::Report::ReportInRoom(u"click", u"see_info", room,
                                 seat->GetSeatType() == ZRSeatType::Host ? ZRUserRole::Host
                                                                         : ZRUserRole::Vip);
}
