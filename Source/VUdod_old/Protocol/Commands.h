// The numbers of the room protocol: commands (a request and its reply), pushes, and the error codes of
// replies. Which message travels under which number is in Catalogue.h.
#pragma once

#include <cstdint>

namespace Command
{
// The room
inline constexpr uint32_t EnterRoom = 1001;
inline constexpr uint32_t ExitRoom = 1002;
inline constexpr uint32_t SetMicStatus = 1003;
inline constexpr uint32_t SetDatingStage = 1004;
inline constexpr uint32_t KickOutRoom = 1005;
inline constexpr uint32_t GetRoomInfo = 1006;
inline constexpr uint32_t ForbidSpeak = 1009;
inline constexpr uint32_t GetRoomNotice = 1020;
inline constexpr uint32_t SetRoomNotice = 1021;
inline constexpr uint32_t DelRoomNotice = 1022;
inline constexpr uint32_t SetRoomNoticeRead = 1023;
inline constexpr uint32_t FavorRoom = 1024;
inline constexpr uint32_t UnfavorRoom = 1025;
inline constexpr uint32_t GetFavoriteRooms = 1026;
inline constexpr uint32_t GetRoomAuthInfo = 1040;
inline constexpr uint32_t GetPkState = 1067;
inline constexpr uint32_t GetRoomMemberUidList = 1101;
inline constexpr uint32_t GetRoomMemberInfo = 1102;
inline constexpr uint32_t Heartbeat = 2101;

// The truth game
inline constexpr uint32_t AdminTruthAct = 1051;
inline constexpr uint32_t GetTruthActInfo = 1052;
inline constexpr uint32_t SubmitQuestion = 1054;
inline constexpr uint32_t AddTruthActPrice = 1055;
inline constexpr uint32_t SetGameModel = 1060;
inline constexpr uint32_t GetQuestionsList = 8013;
inline constexpr uint32_t GetTruthActBalance = 10702;

// Seats and waiting lists
inline constexpr uint32_t JoinHost = 2001;
inline constexpr uint32_t QuitHost = 2002;
inline constexpr uint32_t GetWaitingList = 2003;
inline constexpr uint32_t GetEssentialDatingInfo = 2004;
inline constexpr uint32_t JoinWaiting = 2005;
inline constexpr uint32_t QuitWaiting = 2006; // also for another user, whom the host removes
inline constexpr uint32_t QuitVip = 2007;
inline constexpr uint32_t AddVip = 2008;
inline constexpr uint32_t RemoveVip = 2009;

// Users
inline constexpr uint32_t Like = 3001;
inline constexpr uint32_t Love = 3002;
inline constexpr uint32_t GetUserInfo = 3003;
inline constexpr uint32_t EditUserInfo = 3004;
inline constexpr uint32_t GetUserTags = 3006;
inline constexpr uint32_t GetUin = 3012;
inline constexpr uint32_t GetUinSkey = 3013;
inline constexpr uint32_t GetUserLabel = 3019;
inline constexpr uint32_t GetProperty = 3022;
inline constexpr uint32_t BatchGetUserProperty = 3026;
inline constexpr uint32_t BatchGetUserFlickInfo = 3050;
inline constexpr uint32_t GetUserAdoreList = 3205;
inline constexpr uint32_t AddUserAdore = 3208;
inline constexpr uint32_t CheckMakeFriendsPermission = 6224;
inline constexpr uint32_t GetRoomsByUsers = 6227;

// Gifts, emotion faces, rankings and activities
inline constexpr uint32_t SendGift = 3101;
inline constexpr uint32_t GetWealthRank = 3102;
inline constexpr uint32_t GetGiftList = 3103;
inline constexpr uint32_t GetBalance = 3104;
inline constexpr uint32_t GetEmotionFaceList = 3107;
inline constexpr uint32_t SendEmotionFace = 3108;
inline constexpr uint32_t FirstChargeGift = 3110;
inline constexpr uint32_t GetGiftConfig = 3134;
inline constexpr uint32_t GetActInfo = 3250;
inline constexpr uint32_t GetRoomUserScoreList = 3254;
inline constexpr uint32_t GetUserDrawlotteryConfig = 8009;
inline constexpr uint32_t GetActEntranceConfig = 8012;
} // namespace Command

namespace Push
{
inline constexpr uint32_t RoomTimeOut = 4001;
inline constexpr uint32_t DatingInfo = 4002;
inline constexpr uint32_t DatingInfo2 = 4003; // the same message, handled alike
inline constexpr uint32_t SendGift = 4004;
inline constexpr uint32_t AdminOperation = 4005;
inline constexpr uint32_t Like = 4006;
inline constexpr uint32_t Like2 = 4008; // the same message, handled alike
inline constexpr uint32_t Heartbeat = 4009;
inline constexpr uint32_t ChatPrompt = 4010;
inline constexpr uint32_t MemberInfoList = 4027;
inline constexpr uint32_t RoomNotice = 4029;
inline constexpr uint32_t EmotionFace = 4031;
inline constexpr uint32_t RoomUserScore = 4035;
inline constexpr uint32_t FavorRoom = 4036;
inline constexpr uint32_t Lottery = 4040;
inline constexpr uint32_t TruthAct = 4041;
inline constexpr uint32_t Animation = 4042;
inline constexpr uint32_t PkState = 4043;
} // namespace Push

namespace ErrorCode
{
inline constexpr uint32_t Success = 0;

// From the server
inline constexpr uint32_t SignInExpired = 10015;
inline constexpr uint32_t VipSeatsFull = 30001;
inline constexpr uint32_t WaitingListFull = 30005;
inline constexpr uint32_t KickedOut = 30014; // the room does not let a removed user in again
inline constexpr uint32_t TooManyMicOn = 30023;
inline constexpr uint32_t AuthTooLow = 30035;
inline constexpr uint32_t BankCardCheckFailed = 30044;
inline constexpr uint32_t EntryRefused = 32001;
inline constexpr uint32_t NoAuth = 32006;
inline constexpr uint32_t NoHost = 32008;
inline constexpr uint32_t VipNoAdmAuth = 32009; // a user on a guest seat administrates nobody
inline constexpr uint32_t AlreadyLiked = 33010;
inline constexpr uint32_t NameAlreadyExists = 33011;
inline constexpr uint32_t BalanceTooLow = 33109;
inline constexpr uint32_t StockTooLow = 33134;
inline constexpr uint32_t AdoreLimit = 34103;
inline constexpr uint32_t SuperAdoreLimit = 34104;
inline constexpr uint32_t NetworkError = 70003;

// From the room chat
inline constexpr uint32_t ChatNetworkError = 6012;
inline constexpr uint32_t ChatMuted = 10017;

// Made by the client itself
inline constexpr uint32_t LeftWhileEntering = 70000;
inline constexpr uint32_t NoResult = 70001; // an entry, exit or profile edit failed without a code
inline constexpr uint32_t TimeOut = 70002;
inline constexpr uint32_t StoppedWhileEntering = 70004;
inline constexpr uint32_t NoRoomWindow = 70005;
} // namespace ErrorCode
