#include "ZRMain_old/App/Plugin/DatingProcess/ZRDatingProcess.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRHostAction.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageChooseLover.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageSelfIntro.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageShowResult.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRStageUnstarted.h"
#include "ZRMain_old/App/Plugin/DatingProcess/ZRVipAction.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRStageSelfIntro>("ZRStageSelfIntro"),
    Row<ZRStageUnstarted>("ZRStageUnstarted"),
    Row<ZRVipAction>("ZRVipAction"),
    Row<ZRDatingProcess>("ZRDatingProcess"),
    Row<ZRStageChooseLover>("ZRStageChooseLover"),
    Row<ZRHostAction>("ZRHostAction"),
    Row<ZRStageShowResult>("ZRStageShowResult"),
};
