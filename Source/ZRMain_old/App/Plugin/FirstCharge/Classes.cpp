#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeMgr.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRFirstChargeGiftWnd>("ZRFirstChargeGiftWnd"),
    Row<ZRFirstChargeGiftPlugin>("ZRFirstChargeGiftPlugin"),
    Row<ZRFirstChargeMgr>("ZRFirstChargeMgr"),
};
