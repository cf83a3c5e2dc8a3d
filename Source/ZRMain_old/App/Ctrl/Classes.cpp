#include "ZRMain_old/App/Ctrl/Adore/ZRAdoreInfoWnd.h"
#include "ZRMain_old/App/Ctrl/Adore/ZRAdoreMsgBox.h"
#include "ZRMain_old/App/Ctrl/FloatingTip/ZRFloatingTipCtrl.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesChatCtrl.h"
#include "ZRMain_old/App/Ctrl/Peerages/ZRPeeragesTipCtrl.h"
#include "ZRMain_old/App/Ctrl/Photos/ImageViewerWnd.h"
#include "ZRMain_old/App/Ctrl/Photos/ImageWallCtrl.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"
#include "ZRMain_old/App/Ctrl/ZRBaseCtrl.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRAdoreInfoWnd>("ZRAdoreInfoWnd"),
    Row<ZRAdoreMsgBox>("ZRAdoreMsgBox"),
    Row<ZRVipSeatAdoreMsgBox>("ZRVipSeatAdoreMsgBox"),
    Row<ZRPeeragesChatCtrl>("ZRPeeragesChatCtrl"),
    Row<ZRPeeragesTipCtrl>("ZRPeeragesTipCtrl"),
    Row<ZRFloatingTipCtrl>("ZRFloatingTipCtrl"),
    Row<ZRMessageBox>("ZRMessageBox"),
    Row<ZRBaseCtrl>("ZRBaseCtrl"),
    Row<ZRBaseCtrlLogic>("ZRBaseCtrlLogic"),
    Row<ImageWallCtrl>("ImageWallCtrl"),
    Row<ImageViewerWnd>("ImageViewerWnd"),
    Row<ZRWebView>("ZRWebView"),
};
