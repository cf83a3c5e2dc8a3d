#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRVisitorListPlugin>("ZRVisitorListPlugin"),
    Row<ZRVisitorListCtrl>("ZRVisitorListCtrl"),
    // The page is the same class as the control, with an id of its own.
    Row<ZRVisitorListCtrl>("ZRVisitorListPage", "{4E7B1C52-93AD-4F08-B6E1-25C8D7A04F39}"_guid),
    Row<ZRVisitorListItem>("ZRVisitorListItem"),
    PlainLogic("ZRVisitorListCtrlLogic", "{C2F4A7B9-16DE-4083-B5A1-7E39D0C6F482}"_guid),
};
