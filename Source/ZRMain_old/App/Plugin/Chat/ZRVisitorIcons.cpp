#include "ZRMain_old/App/Plugin/Chat/ZRVisitorIcons.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Dpi.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRBadgeInfo.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "ZRMain_old/App/Ctrl/ZRMemberMark.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatTips.h"

namespace
{
using Icons = std::vector<TRICHIMAGE>;

void Add(Icons& icons, const ZRMemberMark& mark)
{
    icons.push_back({.path = mark.picture, .caption = mark.tip});
}

// There are icons for women on the first four seats, and for men from the fourth on.
void AddSeat(Icons& icons, uint64_t uid, IZRRoom* room)
{
    constexpr uint32_t sharedSeat = 4;
    const auto seat = ZRUtil::Kernel::FindSeatByUid(room, uid);
    if (!seat)
        return;
    const uint32_t gender = seat->GetUser()->GetGender();
    const uint32_t number = seat->GetId();
    const auto add = [&](std::u16string_view word, std::u16string_view key)
    {
        Add(icons, {Format(u"platformres:VisitorList\\RoleIcon\\%s_%u.png", word, number),
                    Format(KZLoadString(u"RoleVipTip"), number, KZLoadString(key))});
    };
    if (gender == ZRGender::Male && number >= sharedSeat)
        add(u"male", u"Male");
    else if (gender == ZRGender::Female && number <= sharedSeat)
        add(u"female", u"Female");
}

// A badge whose picture is not downloaded yet is left out of this line.
void AddBadges(Icons& icons, IZRVisitor& visitor)
{
    constexpr SIZE size{16, 16};
    const auto users = Util::Core::GetService<IZRUserMgr>();
    for (const auto& worn : visitor.GetBadges())
        if (const auto badge =
                users ? users->GetBadgeInfoById(worn->GetBadgeId(), worn->GetLevel()) : nullptr)
            if (auto path = badge->GetIconPath(uint32_t(Util::QV::DPI::ScaleX(size.cx))); !path.empty())
                icons.push_back({.path = std::move(path), .caption = badge->GetName(), .size = size});
}
} // namespace

Icons GetVisitorIcons(IZRVisitor& visitor, IZRRoom* room)
{
    Icons icons;
    const ZRPeeragesInfo peerage = visitor.GetPeeragesInfo();
    if (auto path = peerage.GetIconPath(); !path.empty())
        Add(icons, {std::move(path), ZRChatTips::CaptionOf(peerage, visitor.GetUid())});

    const uint32_t flags = visitor.GetRoleFlags();
    if (flags & ZRRoleFlag::WealthRank)
        Add(icons, ZRMemberMark::OfWealthRank(visitor.GetWeekWealthRank()));

    if (flags & ZRRoleFlag::VipSeat)
        AddSeat(icons, visitor.GetUid(), room);
    else if (const auto role = ZRMemberMark::OfRole(flags))
        Add(icons, *role);

    AddBadges(icons, visitor);
    return icons;
}
