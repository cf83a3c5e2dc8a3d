#include "ZRMain_old/App/Plugin/Lottery/ZRLotteryPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRLotteryPushWnd>("ZRLotteryPushWnd"),
    Row<ZRLotteryWnd>("ZRLotteryWnd"),
    Row<ZRLotteryPlugin>("ZRLotteryPlugin"),
};
