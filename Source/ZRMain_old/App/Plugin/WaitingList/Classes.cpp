#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListCtrl.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListItem.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListPlugin.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListView.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRWaitingListPlugin>("ZRWaitingListPlugin"),
    Row<ZRWaitingListView>("ZRWaitingListView"),
    Row<ZRWaitingListCtrl>("ZRWaitingListCtrl"),
    Row<ZRWaitingListItem>("ZRWaitingListItem"),
    PlainLogic("ZRWaitingListCtrlLogic", "{9AE9B99E-4BE3-40E0-A370-B5BEA1C3D1E7}"_guid),
};
