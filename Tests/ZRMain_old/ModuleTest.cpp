#include "ZRMain_old/Module.h"

#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Base/Util/WeakComRef.h"
#include "ZRMain_old/App/Include/IZRBaseCtrl.h"
#include "ZRMain_old/ClassMap.h"

#include <gmock/gmock.h>

namespace
{
ComPtr<IClassFactory> Factory(const GUID& classId)
{
    void* factory = nullptr;
    DllGetClassObject(classId, IClassFactory::iid, &factory);
    return ComPtr<IClassFactory>::Adopt(static_cast<IClassFactory*>(factory));
}

// Hosts list the classes by position, so a class that is built takes its place among these.
constexpr std::string_view classOrder =
    "ZRUserMgr_old ZRRoomMgr_old AnimationContainer ZRUinGetter_old ZRFloatingTipCtrl WeakComRef "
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
} // namespace

TEST(Module, GivesOneFactoryForEachClass)
{
    const auto factory = Factory(WeakComRef::clsid);
    ASSERT_TRUE(factory);
    EXPECT_EQ(factory.Get(), Factory(WeakComRef::clsid).Get());

    void* nothing = &nothing;
    EXPECT_EQ(DllGetClassObject(IUnknown::iid, IClassFactory::iid, &nothing), CLASS_E_CLASSNOTAVAILABLE);
    EXPECT_EQ(nothing, nullptr);
    EXPECT_EQ(DllGetClassObject(WeakComRef::clsid, IClassFactory::iid, nullptr), E_POINTER);
}

TEST(Module, IsInUseWhileAnObjectLivesOrAFactoryIsLocked)
{
    const auto factory = Factory(WeakComRef::clsid);
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
    void* object = nullptr;
    EXPECT_EQ(factory->CreateInstance(nullptr, IWeakComRef::iid, &object), S_OK);
    EXPECT_EQ(DllCanUnloadNow(), S_FALSE);
    static_cast<IWeakComRef*>(object)->Release();
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
    factory->LockServer(true);
    EXPECT_EQ(DllCanUnloadNow(), S_FALSE);
    factory->LockServer(false);
    EXPECT_EQ(DllCanUnloadNow(), S_OK);
}

TEST(Module, MakesThePlainLogicForAPanelThatNeedsNoOther)
{
    const auto factory = Factory("{5BF04CD4-46EA-4B98-98A5-02A8BAF34AF1}"_guid);
    ASSERT_TRUE(factory);
    void* logic = nullptr;
    ASSERT_EQ(factory->CreateInstance(nullptr, IZRBaseCtrlLogic::iid, &logic), S_OK);
    static_cast<IZRBaseCtrlLogic*>(logic)->Release();
}

TEST(Module, NamesItsClassesByTheRule)
{
    EXPECT_EQ(ProgId("ZRSession"), "ZRSession.ZRSession.1");
    EXPECT_EQ(ProgId("ZRCharmWealthRankingMgr_old"), "ZRCharmWealthRankingMgr_old.ZRCharmWe.1");
}

TEST(Module, KeepsItsClassesInOrder)
{
    size_t at = 0;
    for (const ClassRow& row : ClassMap())
    {
        const size_t found = classOrder.find(std::string(row.name) + ' ', at);
        ASSERT_NE(found, std::string_view::npos) << row.name << " is unknown, or stands too late";
        at = found + row.name.size();
    }
}

TEST(Module, MayEndWhereThereIsNoShell)
{
    EXPECT_EQ(zrCanExit(), 1);
    zrExit();
    zrOnRecvMessage(u"text");
}

using ModuleInAHost = HostTest;

TEST_F(ModuleInAHost, TalksToItsShell)
{
    EXPECT_EQ(zrCanExit(), 1);
    host.core->GetXShell()->LockExit();
    EXPECT_EQ(zrCanExit(), 0);
    host.core->GetXShell()->UnlockExit();
    zrExit();
    zrOnRecvMessage(u"你好");
    zrOnRecvMessage(nullptr);
    EXPECT_THAT(log.Take("HostShell"), testing::ElementsAre("PostQuitEvent false", "RecvMessage 你好"));
}
