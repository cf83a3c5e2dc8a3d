#include "ZRMain_old/App/Plugin/BigScreen/Gifts/ZRGiftScreen.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRDatingResultPage.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverItem.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverPairAniItem.h"
#include "ZRMain_old/App/Plugin/BigScreen/Result/ZRLoverPairItem.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRPairSubPages.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRSelfIntroPage.h"
#include "ZRMain_old/App/Plugin/BigScreen/SelfIntro/ZRVipInfoSubPage.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRBigScreenPlugin.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRStillPages.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRBigScreenPlugin>("ZRBigScreenPlugin"),
    Row<ZRBigScreenCtrl>("ZRBigScreenCtrl"),
    PlainLogic("ZRBigScreenCtrlLogic", "{20D05E2D-F29C-483C-A27E-896390B62768}"_guid),
    Row<ZRStageBar>("ZRStageBar"),
    Row<ZRStageBarSection>("ZRStageBarSection"),
    Row<ZRDatingScreen>("ZRDatingScreen"),
    Row<ZRUnStartedPage>("ZRUnStartedPage"),
    Row<ZRSelfIntroPage>("ZRSelfIntroPage"),
    Row<ZRVipInfoSubPage>("ZRVipInfoSubPage"),
    Row<ZRDialogSubPage>("ZRDialogSubPage"),
    Row<ZRPKSubPage>("ZRPKSubPage"),
    Row<ZRSeatUserItem>("ZRSeatUserItem"),
    Row<ZRChooseLoverPage>("ZRChooseLoverPage"),
    Row<ZRDatingResultPage>("ZRDatingResultPage"),
    Row<ZRLoverPairAniItem>("ZRLoverPairAniItem"),
    Row<ZRMaleLoverItem>("ZRMaleLoverItem"),
    Row<ZRFemaleLoverItem>("ZRFemaleLoverItem"),
    Row<ZRLoverPairItem>("ZRLoverPairItem"),
    Row<ZRGiftScreen>("ZRGiftScreen"),
};
