#include "ZRMain_old/App/Plugin/Profile/AdoreMgr/ZRAdoreMgr.h"
#include "ZRMain_old/App/Plugin/Profile/Card/ZRProfileDetailWnd.h"
#include "ZRMain_old/App/Plugin/Profile/Editor/ZRProfileImageEditorWnd.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfileCtrl.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRAdoreMgr>("ZRAdoreMgr"),
    Row<ZRProfilePlugin>("ZRProfilePlugin"),
    Row<ZRProfileCtrl>("ZRProfileCtrl"),
    PlainLogic("ZRProfileCtrlLogic", "{5A86ED81-6D90-47A9-8309-F14D9209224E}"_guid),
    Row<ZRProfile>("ZRProfile"),
    Row<ZRProfileDetailWndMgr>("ZRProfileDetailWndMgr"),
    Row<ZRProfileDetailWnd>("ZRProfileDetailWnd"),
    Row<ZRProfileDetailHeaderCtrl>("ZRProfileDetailHeaderCtrl"),
    Row<ZRSelfProfileTabCtrl>("ZRSelfProfileTabCtrl"),
    Row<ZRProfileDetailViewCtrl>("ZRProfileDetailViewCtrl"),
    Row<ZRProfileDetailEditCtrl>("ZRProfileDetailEditCtrl"),
    Row<ZRProfileImageEditorWnd>("ZRProfileImageEditorWnd"),
    Row<CContactImageCoolClipRectEx>("CContactImageCoolClipRectEx"),
    Row<ZRAdoreMePage>("ZRAdoreMePage"),
    Row<ZRAdoreMeListItem>("ZRAdoreMeListItem"),
    Row<ZRAdoreOtherPage>("ZRAdoreOtherPage"),
    Row<ZRAdoreOtherListItem>("ZRAdoreOtherListItem"),
};
