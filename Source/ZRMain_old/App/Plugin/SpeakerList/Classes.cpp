#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRSpeakerListPlugin>("ZRSpeakerListPlugin"),
    Row<ZRSpeakerListCtrl>("ZRSpeakerListCtrl"),
    Row<ZRSpeakerListItem>("ZRSpeakerListItem"),
    PlainLogic("ZRSpeakerListCtrlLogic", "{DB18EA9A-2664-4955-81E5-BCBC33C2F5A0}"_guid),
};
