// The numbers of the room protocol: commands (a request and its reply), pushes, and the error codes of
// replies. Commands and pushes know their messages: Commands.inc has the table.
//
// The build makes the classes of the messages from the schemas in this folder: room.proto becomes
// "VUdod_old/Protocol/room.pb.h", with mavu::love::EnterRoomReq and the others.
#pragma once

#include "VUdod_old/Protocol/Declarations.h"

#include <cstdint>
#include <string_view>

// A command with the types of its messages. It converts to its number, for code that needs only that.
template <class Request, class Reply = void>
struct CommandOf
{
    uint32_t number;
    constexpr operator uint32_t() const { return number; }
};

template <class Message>
struct PushOf
{
    uint32_t number;
    constexpr operator uint32_t() const { return number; }
};

namespace Command
{
using namespace mavu::love;
#define COMMAND(name, number, ...) inline constexpr CommandOf<__VA_ARGS__> name{number};
#include "VUdod_old/Protocol/Commands.inc"

// For logs; "unknown" for a number that the room does not know.
std::string_view NameOf(uint32_t number);
} // namespace Command

namespace Push
{
using namespace mavu::love;
#define PUSH(name, number, Message) inline constexpr PushOf<Message> name{number};
#include "VUdod_old/Protocol/Commands.inc"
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
