#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCountItem.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRGiftCtrlLogic.h"
#include "ZRMain_old/App/Plugin/Gift/Panel/ZRSendToItem.h"
#include "ZRMain_old/App/Plugin/Gift/ZRGift.h"
#include "ZRMain_old/App/Plugin/Gift/ZRGiftPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRGift_old>("ZRGift_old"),           Row<ZRGiftPlugin>("ZRGiftPlugin"),
    Row<ZRGiftCtrl>("ZRGiftCtrl"),           Row<ZRGiftCtrlLogic>("ZRGiftCtrlLogic"),
    Row<ZRGiftCountItem>("ZRGiftCountItem"), Row<ZRSendToItem>("ZRSendToItem"),
};
