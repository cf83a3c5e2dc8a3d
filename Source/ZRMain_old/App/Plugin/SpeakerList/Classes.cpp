#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListPlugin.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRSpeakerListPlugin>("ZRSpeakerListPlugin"),
    Row<ZRSpeakerListCtrl>("ZRSpeakerListCtrl"),
    // The page is the same class as the control, with an id of its own.
    Row<ZRSpeakerListCtrl>("ZRSpeakerListPage", "{A1D63F84-5C27-4B9E-8F30-6E94B2C7D158}"_guid),
    Row<ZRSpeakerListItem>("ZRSpeakerListItem"),
    PlainLogic("ZRSpeakerListCtrlLogic", "{DB18EA9A-2664-4955-81E5-BCBC33C2F5A0}"_guid),
};
