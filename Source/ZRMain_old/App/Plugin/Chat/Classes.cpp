#include "ZRMain_old/App/Plugin/Chat/ZRAtPeerInfo.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatPlugin.h"
#include "ZRMain_old/App/Plugin/Chat/ZRCommonMessageCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/ZRPrivateMessageCtrl.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRAtPeerInfo>("ZRAtPeerInfo"),
    Row<ZRAtPeerListItem>("ZRAtPeerListItem"),
    Row<ZRAtPeerListCtrl>("ZRAtPeerListCtrl"),
    Row<ZRChatRichEdit>("ZRChatRichEdit"),
    Row<ZRChatCtrl>("ZRChatCtrl"),
    Row<ZRChatMessage>("ZRChatMessage"),
    Row<ZRPrivateMessageCtrl>("ZRPrivateMessageCtrl"),
    PlainLogic("ZRChatCtrlLogic", "{7E5A1C38-94B2-4D07-A6F1-3B8D20C95E74}"_guid),
    Row<ZRChatPlugin>("ZRChatPlugin"),
    Row<ZRCommonMessageCtrl>("ZRCommonMessageCtrl"),
};
