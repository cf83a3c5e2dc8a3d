#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRAudioVolumeCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRMyAudioCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/ZRMyAudioSettingWnd.h"
#include "ZRMain_old/App/Plugin/VipSeats/DatingRank/ZRDatingRankCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZREmotionFaceCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZREmotionFaceMgr.h"
#include "ZRMain_old/App/Plugin/VipSeats/NetLoveDay/ZRNetLoveDayInfoCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRHostSeatCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRUserBriefCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatCtrl.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipZoneCtrl.h"
#include "ZRMain_old/ClassMap.h"

const ClassRows classes{
    Row<ZRVipSeatsPlugin>("ZRVipSeatsPlugin"),
    Row<ZRDatingRankCtrl>("ZRDatingRankCtrl"),
    Row<ZRNetLoveDayInfoCtrl>("ZRNetLoveDayInfoCtrl"),
    Row<ZRHostSeatCtrl>("ZRHostSeatCtrl"),
    Row<ZRUserBriefCtrl>("ZRUserBriefCtrl"),
    Row<ZRVipSeatCtrl>("ZRVipSeatCtrl"),
    Row<ZRVipZoneCtrl>("ZRVipZoneCtrl"),
    Row<ZRMyAudioCtrl>("ZRMyAudioCtrl"),
    Row<ZRMyAudioSettingWnd>("ZRMyAudioSettingWnd"),
    Row<ZRAudioVolumeCtrl>("ZRAudioVolumeCtrl"),
    Row<ZREmotionFaceCtrl>("ZREmotionFaceCtrl"),
    Row<ZREmotionFaceMgr>("ZREmotionFaceMgr"),
    PlainLogic("ZRVipSeatsCtrlLogic", "{5BF04CD4-46EA-4B98-98A5-02A8BAF34AF1}"_guid),
};
