#include "ZRMain_old/ClassMap.h"

#include "VUdod/Base/Ctrls/Animation/AnimationContainer.h"
#include "VUdod/Base/Util/WeakComRef.h"
#include "VUdod_old/Kernel/RoomMgr/Notice/ZRRoomNotice.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRBadgeSimpleInfo.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitor.h"
#include "VUdod_old/Kernel/RoomMgr/VisitorList/ZRVisitorMgr.h"
#include "VUdod_old/Kernel/RoomMgr/ZRDatingList.h"
#include "VUdod_old/Kernel/RoomMgr/ZRHatContribInfo.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoom.h"
#include "VUdod_old/Kernel/RoomMgr/ZRRoomMgr.h"
#include "VUdod_old/Kernel/RoomMgr/ZRSeat.h"
#include "VUdod_old/Kernel/RoomMgr/ZRWaitingList.h"
#include "VUdod_old/Kernel/UserMgr/ZRMyUser.h"
#include "VUdod_old/Kernel/UserMgr/ZRUser.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserBadgeInfo.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserMgr.h"
#include "ZRMain_old/App/CommonServices/ZRUinGetter.h"
#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTipCtrl.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"
#include "ZRMain_old/App/Ctrl/ZRBaseCtrl.h"
#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingProcess.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRHostAction.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageChooseLover.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageSelfIntro.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageShowResult.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageUnstarted.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRVipAction.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/NetLoveDay/ZRNetLoveDayInfoCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRHostSeatCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRUserBriefCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListItem.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListPlugin.h"
#include "ZRMain_old/App/ZRLogUpload/ZRLogUpload.h"
#include "ZRMain_old/App/ZRPluginCenter.h"
#include "ZRMain_old/App/ZRRoomEntry.h"
#include "ZRMain_old/App/ZRSession.h"

std::atomic<int32_t> moduleLockCount = 0;

namespace
{
// What the host makes counts as use of the module for as long as it lives.
template <class T>
class Counted final : public T
{
public:
    Counted() { ++moduleLockCount; }
    ~Counted() override { --moduleLockCount; }
};

template <class T>
constexpr ClassRow Row(std::string_view name, const GUID& classId = T::clsid)
{
    return {classId, name, [] { return Query<IUnknown>(Make<Counted<T>>()); }};
}

// The logic of a panel that has no behaviour apart from its control: a name and an id, and no class.
constexpr ClassRow PlainLogic(std::string_view name, const GUID& classId)
{
    return Row<ZRBaseCtrlLogic>(name, classId);
}

constexpr ClassRow rows[] = {
    Row<ZRUserMgr_old>("ZRUserMgr_old"),
    Row<ZRRoomMgr_old>("ZRRoomMgr_old"),
    Row<AnimationContainer>("AnimationContainer"),
    Row<ZRUinGetter_old>("ZRUinGetter_old"),
    Row<ZRFloatingTipCtrl>("ZRFloatingTipCtrl"),
    Row<WeakComRef>("WeakComRef"),
    Row<ZRMessageBox>("ZRMessageBox"),
    Row<ZRBaseCtrl>("ZRBaseCtrl"),
    Row<ZRBaseCtrlLogic>("ZRBaseCtrlLogic"),
    Row<ZRWebView>("ZRWebView"),
    Row<ZRMainWnd>("ZRMainWnd"),
    Row<ZRLogUpload>("ZRLogUpload"),
    Row<ZRRoomEntry>("ZRRoomEntry"),
    Row<ZRPluginCenter>("ZRPluginCenter"),
    Row<ZRSession>("ZRSession"),
    Row<ZRProfilePlugin>("ZRProfilePlugin"),
    Row<ZRWaitingListPlugin>("ZRWaitingListPlugin"),
    Row<ZRVipSeatsPlugin>("ZRVipSeatsPlugin"),
    Row<ZRProfileCtrl>("ZRProfileCtrl"),
    PlainLogic("ZRProfileCtrlLogic", "{5A86ED81-6D90-47A9-8309-F14D9209224E}"_guid),
    Row<ZRDatingRankCtrl>("ZRDatingRankCtrl"),
    Row<ZRNetLoveDayInfoCtrl>("ZRNetLoveDayInfoCtrl"),
    Row<ZRStageSelfIntro>("ZRStageSelfIntro"),
    Row<ZRStageUnstarted>("ZRStageUnstarted"),
    Row<ZRVipAction>("ZRVipAction"),
    Row<ZRDatingProcess>("ZRDatingProcess"),
    Row<ZRStageChooseLover>("ZRStageChooseLover"),
    Row<ZRHostAction>("ZRHostAction"),
    Row<ZRStageShowResult>("ZRStageShowResult"),
    Row<ZRHostSeatCtrl>("ZRHostSeatCtrl"),
    Row<ZRUserBriefCtrl>("ZRUserBriefCtrl"),
    Row<ZRVipSeatCtrl>("ZRVipSeatCtrl"),
    Row<ZRVipZoneCtrl>("ZRVipZoneCtrl"),
    PlainLogic("ZRVipSeatsCtrlLogic", "{5BF04CD4-46EA-4B98-98A5-02A8BAF34AF1}"_guid),
    Row<ZRWaitingListView>("ZRWaitingListView"),
    Row<ZRWaitingListCtrl>("ZRWaitingListCtrl"),
    PlainLogic("ZRWaitingListCtrlLogic", "{9AE9B99E-4BE3-40E0-A370-B5BEA1C3D1E7}"_guid),
    Row<ZRWaitingListItem>("ZRWaitingListItem"),
    Row<ZRUser>("ZRUser"),
    Row<ZRMyUser>("ZRMyUser"),
    Row<ZRUserBadgeInfo>("ZRUserBadgeInfo"),
    Row<ZRBadgeInfo>("ZRBadgeInfo"),
    Row<ZRRoom>("ZRRoom"),
    Row<ZRDatingList>("ZRDatingList"),
    Row<ZRSeat>("ZRSeat"),
    Row<ZRWaitingList>("ZRWaitingList"),
    Row<ZRHatContribInfo>("ZRHatContribInfo"),
    Row<ZRRoomNotice>("ZRRoomNotice"),
    Row<ZRVisitorMgr>("ZRVisitorMgr"),
    Row<ZRVisitor>("ZRVisitor"),
    Row<ZRBadgeSimpleInfo>("ZRBadgeSimpleInfo"),
};
} // namespace

std::span<const ClassRow> ClassMap() { return rows; }

std::string ProgId(std::string_view className)
{
    constexpr size_t longest = 39;
    constexpr std::string_view version = ".1";
    std::string id = std::string(className) + "." + std::string(className);
    id.resize(std::min(id.size(), longest - version.size()));
    return id.append(version);
}
