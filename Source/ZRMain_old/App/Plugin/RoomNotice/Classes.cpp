#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeEditableView.h"
#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticePlugin.h"
#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeView.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRRoomNoticePlugin>("ZRRoomNoticePlugin"),
    Row<ZRRoomNoticeEditableView>("ZRRoomNoticeEditableView"),
    Row<ZRRoomNoticeView>("ZRRoomNoticeView"),
    Row<ZRRoomNoticeCtrl>("ZRRoomNoticeCtrl"),
};
