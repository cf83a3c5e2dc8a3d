#pragma once

#include "Platform/Com/Unknown.h"

#include <string>

// How a start of the session ended, with its error code.
namespace SessionResult
{
inline constexpr uint32_t Entered = 0;
inline constexpr uint32_t Failed = 11;
inline constexpr uint32_t NoRoomWindow = 14;
inline constexpr uint32_t KickedOut = 15;
inline constexpr uint32_t EntryRefused = 16;
} // namespace SessionResult

// What the module tells the host's window, and asks of it. The shell service also answers IZRShell.
struct IZRShellService : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{6054BE7D-1EDF-4E16-9932-46D302564123}"_guid;

    // On entry, and whenever the number of users changes.
    virtual void OnRoomInfo(std::u16string_view roomName, uint32_t userCount, uint32_t showNo) = 0;
    // The user was removed from the room. The host then stops the session.
    virtual void OnSelfKickedOut() = 0;
    virtual void OnSessionResult(uint32_t kind, uint32_t code) = 0;
    virtual void OnRoomEntered(std::u16string_view roomName, uint32_t showNo) = 0;
    virtual void OnSessionStopped() = 0;
    // −1: not given.
    virtual void OpenRoom(uint32_t roomId, int32_t channelId, int32_t fromId) = 0;
    // 1: links to rooms go to the operating system.
    virtual int32_t GetLinkMode() = 0;
};

// What the module's exports hand on to the host.
struct IZRShell : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{381E8B06-16E9-4BBE-A0C3-6B2171053038}"_guid;

    virtual void RecvMessage(std::u16string_view text) = 0;
    virtual void PostQuitEvent(bool flag) = 0;
    virtual int32_t CanExit() = 0;
};
