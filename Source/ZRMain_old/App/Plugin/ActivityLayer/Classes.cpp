#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerPlugin.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRFlashLayer.h"
#include "ZRMain_old/App/Plugin/ActivityLayer/ZRWebLayer.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRFlashLayer>("ZRFlashLayer"),
    Row<ZRActivityLayerSubView>("ZRActivityLayerSubView"),
    Row<ZRWebLayer>("ZRWebLayer"),
    Row<ZRActivityLayer>("ZRActivityLayer"),
    Row<ZRActivityLayerNetMgr>("ZRActivityLayerNetMgr"),
    Row<ZRLayerWin>("ZRLayerWin"),
    Row<ZRActivityWindowManager>("ZRActivityWindowManager"),
    Row<ZRLayerManager>("ZRLayerManager"),
    Row<ZRActivityLayerPlugin>("ZRActivityLayerPlugin"),
    Row<ZREmbedWindowManager>("ZREmbedWindowManager"),
    Row<ZRActivityWindow>("ZRActivityWindow"),
    Row<ZREmbedWindowCtrl>("ZREmbedWindowCtrl"),
};
