#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityCtrl.h"
#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityMgr.h"
#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRChargeActivityCtrl>("ZRChargeActivityCtrl"),
    Row<ZRChargeActivityMgr>("ZRChargeActivityMgr"),
    Row<ZRChargeActivityWnd>("ZRChargeActivityWnd"),
    Row<ZRChargeActivityPlugin>("ZRChargeActivityPlugin"),
};
