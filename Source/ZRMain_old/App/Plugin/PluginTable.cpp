#include "ZRMain_old/App/Plugin/PluginTable.h"

#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerPlugin.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRBigScreenPlugin.h"
#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityPlugin.h"
#include "ZRMain_old/App/Plugin/CharmWealthRanking/ZRCharmWealthRankingPlugin.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatPlugin.h"
#include "ZRMain_old/App/Plugin/FirstCharge/ZRFirstChargeGiftPlugin.h"
#include "ZRMain_old/App/Plugin/Gift/ZRGiftPlugin.h"
#include "ZRMain_old/App/Plugin/Lottery/ZRLotteryPlugin.h"
#include "ZRMain_old/App/Plugin/MigrateToFlick/ZRMigrateToFlickPlugin.h"
#include "ZRMain_old/App/Plugin/NewbieGuide/ZRNewbieGuidePlugin.h"
#include "ZRMain_old/App/Plugin/PK/ZRPKPlugin.h"
#include "ZRMain_old/App/Plugin/PaySwitch/ZRPaySwitchPlugin.h"
#include "ZRMain_old/App/Plugin/Profile/ZRProfilePlugin.h"
#include "ZRMain_old/App/Plugin/RoomFavorite/ZRRoomFavoritePlugin.h"
#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticePlugin.h"
#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListPlugin.h"
#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGamePlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"
#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListPlugin.h"
#include "ZRMain_old/App/Plugin/WaitingList/ZRWaitingListPlugin.h"
#include "ZRMain_old/App/Plugin/WealthList/ZRWeathListPlugin.h"

// A feature joins the room by its line here. The order matters: while a plugin is built, it finds only those
// above it.
std::vector<ZRPluginRow> PluginTable()
{
    return {
        PluginRow<ZRVipSeatsPlugin>(ZRPluginKey::VipSeats),
        PluginRow<ZRProfilePlugin>(ZRPluginKey::Profile),
        PluginRow<ZRFirstChargeGiftPlugin>(ZRPluginKey::FirstChargeGift),
        PluginRow<ZRWaitingListPlugin>(ZRPluginKey::WaitingList),
        PluginRow<ZRWeathListPlugin>(ZRPluginKey::WeathList),
        PluginRow<ZRBigScreenPlugin>(ZRPluginKey::BigScreen),
        PluginRow<ZRActivityLayerPlugin>(ZRPluginKey::ActivityLayer),
        PluginRow<ZRPaySwitchPlugin>(ZRPluginKey::PaySwitch),
        PluginRow<ZRGiftPlugin>(ZRPluginKey::Gift),
        PluginRow<ZRChatPlugin>(ZRPluginKey::Chat),
        PluginRow<ZRVisitorListPlugin>(ZRPluginKey::VisitorList),
        PluginRow<ZRNewbieGuidePlugin>(ZRPluginKey::NewbieGuide),
        PluginRow<ZRRoomFavoritePlugin>(ZRPluginKey::RoomFavorite),
        PluginRow<ZRCharmWealthRankingPlugin>(ZRPluginKey::CharmWealthRanking),
        PluginRow<ZRTruthActGamePlugin>(ZRPluginKey::TruthActGame),
        PluginRow<ZRLotteryPlugin>(ZRPluginKey::Lottery),
        PluginRow<ZRChargeActivityPlugin>(ZRPluginKey::ChargeActivity),
        PluginRow<ZRSpeakerListPlugin>(ZRPluginKey::SpeakerList),
        PluginRow<ZRPKPlugin>(ZRPluginKey::PK),
        PluginRow<ZRMigrateToFlickPlugin>(ZRPluginKey::MigrateToFlick),
        PluginRow<ZRRoomNoticePlugin>(ZRPluginKey::RoomNotice, 2000),
    };
}
