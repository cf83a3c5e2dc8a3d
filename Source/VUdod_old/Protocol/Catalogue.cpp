#include "VUdod_old/Protocol/Catalogue.h"

#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/ZrLoveUserInfo.pb.h"
#include "VUdod_old/Protocol/activity.pb.h"
#include "VUdod_old/Protocol/emotion_face.pb.h"
#include "VUdod_old/Protocol/favor.pb.h"
#include "VUdod_old/Protocol/gift.pb.h"
#include "VUdod_old/Protocol/heartbeat.pb.h"
#include "VUdod_old/Protocol/host.pb.h"
#include "VUdod_old/Protocol/memberList.pb.h"
#include "VUdod_old/Protocol/pkrecordlist.pb.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "VUdod_old/Protocol/room.pb.h"
#include "VUdod_old/Protocol/truthActGame.pb.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "VUdod_old/Protocol/user_adore.pb.h"
#include "VUdod_old/Protocol/user_auth.pb.h"
#include "VUdod_old/Protocol/zrpush.pb.h"

#include <algorithm>

using namespace mavu::love;
namespace flick = corvane::im::bj;
namespace pk = com::corvane::marble::love::proto;

namespace
{
template <typename Request, typename Reply = void>
CommandInfo DescribeCommand(uint32_t number, std::string_view name)
{
    if constexpr (std::is_void_v<Reply>)
        return {number, name, &Request::default_instance(), nullptr};
    else
        return {number, name, &Request::default_instance(), &Reply::default_instance()};
}

// The request and, unless only the error code counts, the reply.
#define COMMAND(name, ...) DescribeCommand<__VA_ARGS__>(Command::name, #name)
#define PUSH(name, Message)                                                                                  \
    {                                                                                                        \
        Push::name, &Message::default_instance()                                                             \
    }
} // namespace

std::span<const CommandInfo> Catalogue::Commands()
{
    static const CommandInfo commands[] = {
        COMMAND(EnterRoom, EnterRoomReq, EnterRoomRsp),
        COMMAND(ExitRoom, ExitRoomReq),
        COMMAND(SetMicStatus, SetMicStatusReq, SetMicStatusRsp),
        COMMAND(SetDatingStage, SetDatingStageReq, SetDatingStageRsp),
        COMMAND(KickOutRoom, AdminOperationReq, AdminOperationRsp),
        COMMAND(GetRoomInfo, GetRoomInfoReq, GetRoomInfoRsp),
        COMMAND(ForbidSpeak, AdminOperationReq),
        COMMAND(GetRoomNotice, GetRoomNoticeReq, GetRoomNoticeRsp),
        COMMAND(SetRoomNotice, SetRoomNoticeReq),
        COMMAND(DelRoomNotice, DelRoomNoticeReq),
        COMMAND(SetRoomNoticeRead, SetRoomNoticeReadReq),
        COMMAND(FavorRoom, FavorRoomReq),
        COMMAND(UnfavorRoom, FavorRoomReq),
        COMMAND(GetFavoriteRooms, FavoriteRoomListReq, FavoriteRoomListRsp),
        COMMAND(GetRoomAuthInfo, GetRoomAuthInfoReq, GetRoomAuthInfoRsp),
        COMMAND(AdminTruthAct, AdminTruthActReq, GetTruthActInfoRsp),
        COMMAND(GetTruthActInfo, GetTruthActInfoReq, GetTruthActInfoRsp),
        COMMAND(SubmitQuestion, SubmitQuestionReq, SubmitQuestionRsp),
        COMMAND(AddTruthActPrice, AddTruthActPriceReq, GetTruthActInfoRsp),
        COMMAND(SetGameModel, SetGameModelReq, SetGameModelRsp),
        COMMAND(GetPkState, pk::PkStateReq, pk::PkStateRsp),
        COMMAND(GetRoomMemberUidList, GetRoomMemberUidListReq, GetRoomMemberUidListRsp),
        COMMAND(GetRoomMemberInfo, GetRoomMemberInfoReq, GetRoomMemberInfoRsp),
        COMMAND(JoinHost, EditHostReq, EditHostRsp),
        COMMAND(QuitHost, EditHostReq, EditHostRsp),
        COMMAND(GetWaitingList, GetWaitingListReq, GetWaitingListRsp),
        COMMAND(GetEssentialDatingInfo, GetEssentialDatingInfoReq, GetEssentialDatingInfoRsp),
        COMMAND(JoinWaiting, EditWaitingReq, EditWaitingRsp),
        COMMAND(QuitWaiting, EditWaitingReq, EditWaitingRsp),
        COMMAND(QuitVip, EditVipReq, EditVipRsp),
        COMMAND(AddVip, EditVipReq, EditVipRsp),
        COMMAND(RemoveVip, EditVipReq, EditVipRsp),
        COMMAND(Heartbeat, HeartbeatReq, HeartbeatRsp),
        COMMAND(Like, LikeReq, LikeRsp),
        COMMAND(Love, LoveReq, LoveRsp),
        COMMAND(GetUserInfo, GetUserInfoReq, GetUserInfoRsp),
        COMMAND(EditUserInfo, EditUserInfoReq),
        COMMAND(GetUserTags, GetUserTagsReq, GetUserTagsRsp),
        COMMAND(GetUin, RelaUinUid, GetUinSkeyResp),
        COMMAND(GetUinSkey, GetUinSkeyReq, GetUinSkeyResp),
        COMMAND(GetUserLabel, GetUserLabelReq, GetUserLabelRsp),
        COMMAND(GetProperty, GetPropertyReq, GetPropertyRsp),
        COMMAND(BatchGetUserProperty, BatchGetUserPropertyReq, BatchGetUserPropertyRsp),
        COMMAND(BatchGetUserFlickInfo, flick::BatchGetUserFlickInfoReq, flick::BatchGetUserFlickInfoRsp),
        COMMAND(SendGift, SendGiftReq, SendGiftRsp),
        COMMAND(GetWealthRank, GetWealthRankReq, GetWealthRankRsp),
        COMMAND(GetGiftList, GetGiftListReq, GetGiftListRsp),
        COMMAND(GetBalance, GetBalanceReq, GetBalanceRsp),
        COMMAND(GetEmotionFaceList, GetEmotionFaceListReq, GetEmotionFaceListRsp),
        COMMAND(SendEmotionFace, SendEmotionFaceReq),
        COMMAND(FirstChargeGift, FirstChargeGiftReq),
        COMMAND(GetGiftConfig, GetGiftConfigReq, GetGiftConfigRsp),
        COMMAND(GetUserAdoreList, GetUserAdoreListReq, GetUserAdoreListRsp),
        COMMAND(AddUserAdore, AddUserAdoreReq),
        COMMAND(GetActInfo, GetActInfoReq, GetActInfoRsp),
        COMMAND(GetRoomUserScoreList, GetRoomUserScoreListReq, GetRoomUserScoreListRsp),
        COMMAND(CheckMakeFriendsPermission, checkMakeFriendsPermissionReq, checkMakeFriendsPermissionRsq),
        COMMAND(GetRoomsByUsers, GetRoomsByUsersReq, GetRoomsByUsersRsp),
        COMMAND(GetUserDrawlotteryConfig, GetUserDrawlotteryConfigReq, GetUserDrawlotteryConfigRsp),
        COMMAND(GetActEntranceConfig, ActEntranceConfigReq, ActEntranceConfigRsp),
        COMMAND(GetQuestionsList, GetQuestionsListReq, GetQuestionsListRsp),
        COMMAND(GetTruthActBalance, GetBalanceReq, GetBalanceRsp),
    };
    return commands;
}

std::span<const PushInfo> Catalogue::Pushes()
{
    static const PushInfo pushes[] = {
        PUSH(RoomTimeOut, RoomTimeOutPush),
        PUSH(DatingInfo, DatingInfoPush),
        PUSH(DatingInfo2, DatingInfoPush),
        PUSH(SendGift, SendGiftPush),
        PUSH(AdminOperation, AdminOperationPush),
        PUSH(Like, LikePush),
        PUSH(Like2, LikePush),
        PUSH(Heartbeat, HeartbeatPush),
        PUSH(ChatPrompt, ChatPromptPush),
        PUSH(MemberInfoList, MemberInfoListPush),
        PUSH(RoomNotice, RoomNoticePush),
        PUSH(EmotionFace, EmotionFacePush),
        PUSH(RoomUserScore, RoomUserScorePush),
        PUSH(FavorRoom, FavaorPush),
        PUSH(Lottery, RawMessagePush),
        PUSH(TruthAct, TruthActPush),
        PUSH(Animation, AnimationPush),
        PUSH(PkState, pk::PkStateRsp),
    };
    return pushes;
}

const CommandInfo* Catalogue::FindCommand(uint32_t number)
{
    const auto commands = Commands();
    const auto found = std::ranges::lower_bound(commands, number, {}, &CommandInfo::number);
    return found != commands.end() && found->number == number ? &*found : nullptr;
}

std::string_view Catalogue::CommandName(uint32_t number)
{
    auto* command = FindCommand(number);
    return command ? command->name : "unknown";
}
