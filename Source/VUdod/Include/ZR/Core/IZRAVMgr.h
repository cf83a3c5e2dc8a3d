#pragma once

#include "Platform/Com/Event.h"

#include <string>
#include <vector>

struct IAudioLogic;
struct IZRSpeakerMgr;

// The states of an audio object: 0 is off.
namespace AudioState
{
inline constexpr uint32_t On = 0;         // own microphone, playback
inline constexpr uint32_t VoiceOpen = 1;  // a user on a seat: opened by the host
inline constexpr uint32_t Speaking = 3;   // a user on a seat
inline constexpr uint32_t MicPresent = 4; // own microphone
inline constexpr uint32_t Accompany = 7;  // own microphone: a music player is heard
} // namespace AudioState

struct IAudioLogicEvt final : EventSet<IAudioLogicEvt>
{
    static constexpr GUID iid = "{B64F0D27-5A31-4E8C-8F92-3C7E1D0A5B48}"_guid;

    // source, state, its value, extra. After every real change, also one that the listener made.
    Event<IAudioLogic*, uint32_t, int32_t, int32_t> OnMultiTypeStateChange{
        "OnMultiTypeStateChange (src, type, value, extra)"};
    // source, device
    Event<IAudioLogic*, std::string_view> DeviceChanged{"DeviceChanged (src, deviceId)"};
};

struct AudioDevice
{
    std::string id; // ASCII
    std::u16string name;
};

// A source or an outlet of sound: the microphone of a user on a seat, the own microphone, or the room's
// playback. An event source of IAudioLogicEvt.
struct IAudioLogic : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{2E8B4A61-C7D0-4F35-9A1E-6B5D0C3F7E92}"_guid;

    virtual int32_t GetMultiTypeState(uint32_t type) = 0;
    virtual bool IsMultiTypeStateOn(uint32_t type) = 0;
    virtual void SetEnabled(bool enabled) = 0;

    virtual std::vector<AudioDevice> GetDevices() = 0;
    virtual std::string GetCurrentDevice() = 0;
    virtual void SetDevice(std::string_view id) = 0;
    virtual int32_t GetVolume() = 0;
    virtual void SetVolume(int32_t volume) = 0;
};

// The room's playback.
struct IAudioPlayerLogic : IAudioLogic
{
    using Base = IAudioLogic;
    static constexpr GUID iid = "{91F3C5D8-0B7E-4A26-B4C1-D8E25F6A7B30}"_guid;
};

// The own microphone.
struct IMicAudioLogic : IAudioLogic
{
    using Base = IAudioLogic;
    static constexpr GUID iid = "{7CC40C8A-7441-4267-87CB-DDFB15D005F1}"_guid;

    // The own seat's voice, which the host of the room opens; SetEnabled is the user's own switch.
    virtual void SetVoiceOpen(bool open) = 0;
    // Lets a music player be heard. The path is empty when this is switched off.
    virtual void SetAccompany(bool on, std::u16string_view playerPath) = 0;
};

// The microphone of a user on a seat.
struct IUserAudioLogic : IAudioLogic
{
    using Base = IAudioLogic;
    static constexpr GUID iid = "{8CE3A165-8F3A-4AC5-9152-75F51300979E}"_guid;

    virtual uint64_t GetUid() = 0;
};

struct IZRCamera : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{C05E7B19-4D82-4F6A-8E37-1A9B6C2D5F04}"_guid;

    virtual void SetEnabled(bool enabled) = 0;
};

// Audio and video of one room. Each object may be missing.
struct IZRRoomAV : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{498189A1-C2FB-4025-A317-9D1BD18F4D27}"_guid;

    virtual ComPtr<IAudioLogic> GetUserAudio(uint64_t uid) = 0;
    virtual ComPtr<IZRCamera> GetUserCamera(uint64_t uid) = 0;
    virtual ComPtr<IAudioPlayerLogic> GetAudioPlayer() = 0;
    virtual ComPtr<IMicAudioLogic> GetMicAudio() = 0;
    virtual ComPtr<IZRSpeakerMgr> GetSpeakerMgr() = 0;
};

struct ZRRoomAVSessionEvt final : EventSet<ZRRoomAVSessionEvt>
{
    static constexpr GUID iid = "{3A6D8F25-E190-4B7C-9D54-7F2C0B8E1A63}"_guid;

    Event<int32_t> OnStateChange{"OnStateChange (state)"};
};

// The connection that carries a room's sound and pictures: an event source of ZRRoomAVSessionEvt. Start and
// Stop may be called at any time.
struct ZRRoomAVSession : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{D47C1E80-9B35-4A2F-86E1-5C0F3D7A2B98}"_guid;

    static constexpr int32_t Down = 0;
    static constexpr int32_t Up = 2;

    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual int32_t GetState() = 0;
};

struct IZRAVMgr;

// Fired to the extensions under this id.
struct IZRAVEvt final : EventSet<IZRAVEvt>
{
    static constexpr GUID iid = "{B8D9FE1F-CDB0-4F83-8D08-C7807B0BF929}"_guid;

    static constexpr int32_t DevicesChanged = 4; // a state: the lists of devices are to be read again

    Event<IZRAVMgr*, int32_t, int32_t> OnStateChange{"OnStateChange (src, state, flag)"};
};

struct IZRAVMgr : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{6F0B2D94-3C7A-4E51-A8D6-B19E4C5F0D27}"_guid;

    virtual ComPtr<ZRRoomAVSession> GetRoomSession(uint64_t roomId) = 0;
    virtual ComPtr<IZRRoomAV> GetRoomAV(uint64_t roomId) = 0;
};
