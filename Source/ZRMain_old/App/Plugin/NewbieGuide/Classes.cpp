#include "ZRMain_old/App/Plugin/NewbieGuide/ZRNewbieGuidePlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRNewbieGuideCtrl>("ZRNewbieGuideCtrl"),
    PlainLogic("ZRNewbieGuideCtrlLogic", "{7DA5BEF7-540E-47EB-ACD4-3A1E6FF900B7}"_guid),
    Row<ZRNewbieGuidePlugin>("ZRNewbieGuidePlugin"),
};
