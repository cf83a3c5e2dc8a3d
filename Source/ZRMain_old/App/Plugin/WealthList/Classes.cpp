#include "ZRMain_old/App/Plugin/WealthList/ZRWeathListPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRWeathListPlugin>("ZRWeathListPlugin"),
    Row<ZRWealthListCtrl>("ZRWealthListCtrl"),
    Row<ZRWealthListItem>("ZRWealthListItem"),
    PlainLogic("ZRWealthListCtrlLogic", "{CCDCDD0F-CD62-48D4-99E2-DE2D64E0E6AF}"_guid),
};
