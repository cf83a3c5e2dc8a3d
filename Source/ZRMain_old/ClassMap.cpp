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
#include "VUdod_old/Kernel/UserMgr/ZRBadgeInfo.h"
#include "VUdod_old/Kernel/UserMgr/ZRMyUser.h"
#include "VUdod_old/Kernel/UserMgr/ZRUser.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserBadgeInfo.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserMgr.h"
#include "ZRMain_old/App/CommonServices/ZRUinGetter.h"
#include "ZRMain_old/App/Ctrl/ZRBaseCtrl.h"
#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"
#include "ZRMain_old/App/ZRLogUpload/ZRLogUpload.h"
#include "ZRMain_old/App/ZRPluginCenter.h"
#include "ZRMain_old/App/ZRRoomEntry.h"
#include "ZRMain_old/App/ZRSession.h"

std::atomic<int32_t> moduleLockCount = 0;

namespace
{
// Hosts list the classes by position, so each has its place here, wherever its row stands.
constexpr std::string_view classOrder =
    " ZRUserMgr_old ZRRoomMgr_old AnimationContainer ZRUinGetter_old ZRFloatingTipCtrl WeakComRef "
    "ZRMessageBox ZRBaseCtrl ZRBaseCtrlLogic ZRProfileDetailWnd ZRProfileDetailWndMgr ImageWallCtrl "
    "ZRWebView ZRMainWnd ZRLogUpload ZRRoomEntry ZRPluginCenter ZRSession ZRFlashLayer "
    "ZRActivityLayerSubView ZRWebLayer ZRActivityLayer ZRActivityLayerNetMgr ZRLayerWin "
    "ZRActivityWindowManager ZRLayerManager ZRActivityLayerPlugin ZREmbedWindowManager CKZOleDataSource "
    "ZRActivityWindow ZREmbedWindowCtrl ZRChooseLoverPage ZRGiftScreen ZRStageBar ZRBigScreenCtrl "
    "ZRDatingScreen ZRBigScreenCtrlLogic ZRBigScreenPlugin ZRDatingResultPage ZRLoverPairItem "
    "ZRLoverPairAniItem ZRSelfIntroPage ZRUnStartedPage ZRSeatUserItem ZRDialogSubPage ZRGift_old "
    "ZRPayWindow ZRMaleLoverItem ZRFemaleLoverItem ZRPKSubPage ZRVipInfoSubPage ImageViewerWnd "
    "ZRStageBarSection ZRChargeActivityCtrl ZRChargeActivityMgr ZRChargeActivityWnd "
    "ZRChargeActivityPlugin ZRCharmWealthRankingMgr_old ZRCharmWealthRankingPlugin ZRRankingListPage "
    "ZRRankingListCtrl ZRRankingListItem ZRAtPeerInfo ZRAtPeerListItem ZRAtPeerListCtrl CRichSysFace "
    "CWJRichOle ZRChatRichEdit ZRChatCtrl ZRChatMessage CWJRichPicObj CRichAtPeerObj CKZRichEditCtrl "
    "ZRPrivateMessageCtrl ZRChatCtrlLogic ZRChatPlugin ZRCommonMessageCtrl ZRPeeragesTipCtrl "
    "ZRPeeragesChatCtrl CWJSysFaceDraw CKZRichOle ZRFirstChargeGiftWnd ZRFirstChargeGiftPlugin "
    "ZRVipSeatAdoreMsgBox ZRFirstChargeMgr ZRGiftCountItem ZRGiftCtrl ZRSendToItem ZRGiftCtrlLogic "
    "ZRGiftPlugin ZRPayWindowMgr ZRLotteryPushWnd ZRLotteryWnd ZRLotteryPlugin ZRMigrateToFlickPlugin "
    "ZRNewbieGuideCtrl ZRNewbieGuideCtrlLogic ZRNewbieGuidePlugin ZRPaySwitchPlugin ZRRoomNoticePlugin "
    "ZRProfilePlugin ZRMyAudioCtrl ZRSignInActivityPlugin ZRPKPlugin ZRTruthActGamePlugin "
    "ZRWaitingListPlugin ZRRoomFavoritePlugin ZRVipSeatsPlugin ZRSpeakerListPlugin ZRVisitorListPlugin "
    "ZRWeathListPlugin ZRAdoreInfo ZRAdoreMgr CContactImageCoolClipRectEx ZRAdoreMeListItem "
    "ZRAdoreOtherListItem ZRAdoreMsgBox ZRProfileImageEditorWnd ZRProfileDetailHeaderCtrl ZRProfile "
    "ZRProfileCtrl ZRProfileCtrlLogic ZRProfileDetailEditCtrl ZRProfileDetailViewCtrl ZRAdoreInfoWnd "
    "ZRAdoreOtherPage ZRAdoreMePage ZRSelfProfileTabCtrl ZRRoomNoticeEditableView ZRRoomNoticeView "
    "ZRRoomNoticeCtrl ZRSpeakerListItem ZRSpeakerListPage ZRSpeakerListCtrl ZRSpeakerListCtrlLogic "
    "ZRQuestionListPage ZRQuestionListItem AskingQuesListWnd ZRQuestionListCtrl AskingQuestionLibWnd "
    "ZRTruthActGameCtrl ZRTruthActGameMgr ZRQuestionLibPage ZRQuestionLibCtrl ZRQuestionLibItem "
    "SignInActivityCtrl SignInTipsCtrl ZRDatingRankCtrl ZREmotionFaceCtrl ZREmotionFaceMgr "
    "ZRNetLoveDayInfoCtrl ZRAudioVolumeCtrl ZRStageSelfIntro ZRStageUnstarted ZRVipAction "
    "ZRDatingProcess ZRStageChooseLover ZRHostAction ZRStageShowResult ZRHostSeatCtrl "
    "ZRMyAudioSettingWnd ZRUserBriefCtrl ZRVipSeatCtrl ZRVipZoneCtrl ZRVipSeatsCtrlLogic "
    "ZRVisitorListPage ZRVisitorListItem ZRVisitorListCtrl ZRVisitorListCtrlLogic ZRWaitingListView "
    "ZRWaitingListCtrl ZRWaitingListCtrlLogic ZRWaitingListItem ZRWealthListItem CZRWealthListRequester "
    "ZRWealthListCtrl ZRWealthListCtrlLogic ZRUser ZRMyUser ZRUserBadgeInfo ZRBadgeInfo ZRRoom "
    "ZRDatingList ZRSeat ZRWaitingList ZRHatContribInfo ZRRoomNotice ZRVisitorMgr ZRVisitor "
    "ZRBadgeSimpleInfo ";

// Filled while the module loads, in whatever order its files are started.
std::vector<ClassRow>& Rows()
{
    static auto* const rows = new std::vector<ClassRow>;
    return *rows;
}

// The kernel and the frame of the room.
const ClassRows classes{
    Row<ZRUserMgr_old>("ZRUserMgr_old"),
    Row<ZRRoomMgr_old>("ZRRoomMgr_old"),
    Row<AnimationContainer>("AnimationContainer"),
    Row<ZRUinGetter_old>("ZRUinGetter_old"),
    Row<WeakComRef>("WeakComRef"),
    Row<ZRMainWnd>("ZRMainWnd"),
    Row<ZRLogUpload>("ZRLogUpload"),
    Row<ZRRoomEntry>("ZRRoomEntry"),
    Row<ZRPluginCenter>("ZRPluginCenter"),
    Row<ZRSession>("ZRSession"),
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

ClassRow PlainLogic(std::string_view name, const GUID& classId)
{
    return Row<ZRBaseCtrlLogic>(name, classId);
}

ClassRows::ClassRows(std::initializer_list<ClassRow> rows)
{
    for (const ClassRow& row : rows)
    {
        const auto place = [](const ClassRow& each) { return PlaceInClassMap(each.name); };
        Rows().insert(std::ranges::upper_bound(Rows(), place(row), {}, place), row);
    }
}

std::span<const ClassRow> ClassMap() { return Rows(); }

size_t PlaceInClassMap(std::string_view className)
{
    return classOrder.find(" " + std::string(className) + " ");
}

std::string ProgId(std::string_view className)
{
    constexpr size_t longest = 39;
    constexpr std::string_view version = ".1";
    std::string id = std::string(className) + "." + std::string(className);
    id.resize(std::min(id.size(), longest - version.size()));
    return id.append(version);
}
