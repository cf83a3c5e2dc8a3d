#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Windows/Shell.h"
#include "VUdod/Base/Util/Report.h"
#include "VUdod/Base/Util/Text.h"

namespace
{
// By the numbers of ZRRegion.
constexpr std::u16string_view regionNames[] = {
    u"",           u"MainFrame",    u"Profile",      u"WaitingList",    u"WealthList",       u"BigScreen",
    u"VipSeats",   u"Gift",         u"ChatCtrl",     u"AVCtrl",         u"NewbieGuideFrame", u"MiddlePanel",
    u"RightPanel", u"RightTabCtrl", u"AnmContainer", u"VisitorListCtrl"};
} // namespace

HRESULT ZRMainWnd::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:main.xml|MainWnd", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"ZRMainWnd", u"ZRMainWNd Create Fail!");
        return E_FAIL;
    }
    if (const auto feedback = Find(u"Feedback"))
        On(feedback, QVEvent::Click, OnFeedbackClick);
    Centre();
    return S_OK;
}

void ZRMainWnd::OnDestroy()
{
    m_animations.Stop();
    IZRMainWnd::OnDestroy();
}

ComPtr<IQVFrame> ZRMainWnd::GetRegion(ZRRegion region)
{
    const auto index = size_t(region);
    if (index > 0 && index < std::size(regionNames))
        return Find<IQVFrame>(regionNames[index]);
    KZAssert(u"what region id is this ?");
    return nullptr;
}

void ZRMainWnd::SetRoomTitle(std::u16string_view roomName, uint64_t showNo)
{
    constexpr size_t longestName = 12;
    constexpr int32_t characterWidth = 14;
    constexpr int32_t padding = 32;

    const auto label = Find<IQVLabel>(u"RoomID");
    if (!label)
        return;
    const std::u16string title =
        ZRUtil::Text::Shorten(roomName, longestName) + Format(KZLoadString(u"OldTitleRoomInfo"), showNo);
    label->SetWidth(int32_t(title.size()) * characterWidth + padding);
    label->SetText(title);
    SetCaption(title);
}

void ZRMainWnd::OnFeedbackClick()
{
    ShellExecuteW(KZLoadString(u"URL_Feedback"));
    ZRUtil::Report::ReportAction(u"click", 0, 0, 0, u"feedback");
}
