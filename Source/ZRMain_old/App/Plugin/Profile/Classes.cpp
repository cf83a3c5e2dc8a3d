#include "ZRMain_old/App/Plugin/Profile/AdoreMgr/ZRAdoreMgr.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfileCtrl.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRAdoreMgr>("ZRAdoreMgr"),
    Row<ZRProfilePlugin>("ZRProfilePlugin"),
    Row<ZRProfileCtrl>("ZRProfileCtrl"),
    PlainLogic("ZRProfileCtrlLogic", "{5A86ED81-6D90-47A9-8309-F14D9209224E}"_guid),
};
