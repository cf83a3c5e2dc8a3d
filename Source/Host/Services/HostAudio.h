#pragma once

#include "Host/HostSettings.h"
#include "Host/Services/HostSpeakers.h"
#include "Platform/Core/EventSource.h"
#include "Platform/Core/MessageLoop.h"

#include <algorithm>
#include <map>

// Audio and video without sound: objects that keep their states and tell of changes.

// What every audio object has.
template <class Interface>
class HostAudioObject : public ComClass<Interface, IEventSrcImpl<IAudioLogicEvt>>
{
public:
    explicit HostAudioObject(const std::vector<AudioDevice>& devices) : m_devices(devices) {}

    int32_t GetMultiTypeState(uint32_t type) override
    {
        const auto found = m_states.find(type);
        return found == m_states.end() ? 0 : found->second;
    }
    bool IsMultiTypeStateOn(uint32_t type) override { return GetMultiTypeState(type) != 0; }
    void SetEnabled(bool enabled) override { SetState(AudioState::On, enabled); }

    std::vector<AudioDevice> GetDevices() override { return m_devices; }
    std::string GetCurrentDevice() override
    {
        // The first one stands in for a device that has gone.
        const bool isThere = std::ranges::count(m_devices, m_device, &AudioDevice::id) > 0;
        return isThere || m_devices.empty() ? m_device : m_devices.front().id;
    }
    void SetDevice(std::string_view id) override { m_device = id; }
    int32_t GetVolume() override { return m_volume; }
    void SetVolume(int32_t volume) override { m_volume = volume; }

    void SetState(uint32_t type, int32_t value)
    {
        if (std::exchange(m_states[type], value) != value)
            this->Fire(&IAudioLogicEvt::OnMultiTypeStateChange, this, type, value, 0);
    }
    void TellDevicesChanged() { this->Fire(&IAudioLogicEvt::DeviceChanged, this, GetCurrentDevice()); }

private:
    const std::vector<AudioDevice>& m_devices;
    std::map<uint32_t, int32_t> m_states;
    std::string m_device;
    int32_t m_volume = 100;
};

using HostAudioPlayer = HostAudioObject<IAudioPlayerLogic>;

class HostMicAudio final : public HostAudioObject<IMicAudioLogic>
{
public:
    using HostAudioObject::HostAudioObject;

    void SetVoiceOpen(bool open) override { SetState(AudioState::VoiceOpen, open); }
    void SetAccompany(bool on, std::u16string_view playerPath) override;
    void SetEnabled(bool enabled) override;

    // The room's host has opened the voice, and the microphone is there and switched on.
    bool CanSpeak();
    // The path of the music player that would be heard; the player is never started.
    const std::u16string& GetAccompany() const { return m_accompany; }

private:
    std::u16string m_accompany;
};

class HostRoomAV;

// The voice of another user. The object lives as long as somebody holds it, as seats do.
class HostUserAudio final : public HostAudioObject<IUserAudioLogic>
{
public:
    HostUserAudio(HostRoomAV* room, uint64_t uid, const std::vector<AudioDevice>& devices);
    ~HostUserAudio() override;

    uint64_t GetUid() override { return m_uid; }
    void SetEnabled(bool enabled) override { SetState(AudioState::VoiceOpen, enabled); }

private:
    const ComPtr<HostRoomAV> m_room;
    const uint64_t m_uid;
};

class HostRoomAV final : public ComClass<IZRRoomAV>
{
public:
    explicit HostRoomAV(const HostSettings& settings);

    // For the signed-in user, this is the microphone.
    ComPtr<IAudioLogic> GetUserAudio(uint64_t uid) override;
    ComPtr<IZRCamera> GetUserCamera(uint64_t) override { return nullptr; }
    ComPtr<IAudioPlayerLogic> GetAudioPlayer() override { return player; }
    ComPtr<IMicAudioLogic> GetMicAudio() override { return microphone; }
    ComPtr<IZRSpeakerMgr> GetSpeakerMgr() override { return speakers; }

    // Another user's object, made if there is none; null for uid 0.
    ComPtr<HostUserAudio> FindUserAudio(uint64_t uid);
    // The audio objects of other users that somebody holds.
    std::vector<ComPtr<HostUserAudio>> GetUsers() const;

    const ComPtr<HostAudioPlayer> player;
    const ComPtr<HostMicAudio> microphone;
    const ComPtr<HostSpeakers> speakers = Make<HostSpeakers>();

private:
    friend HostUserAudio;

    const HostSettings& m_settings;
    std::map<uint64_t, HostUserAudio*> m_users;
    SinkPtr<IAudioLogicEvt> m_voiceEvents; // of the microphone and all users
};

class HostAVSession final : public ComClass<ZRRoomAVSession, IEventSrcImpl<ZRRoomAVSessionEvt>>
{
public:
    void Start() override { m_tasks.Post(0, &HostAVSession::SetState, Up); }
    void Stop() override { m_tasks.Post(0, &HostAVSession::SetState, Down); }
    int32_t GetState() override { return m_state; }

    void SetState(int32_t state);

private:
    int32_t m_state = Down;
    AsyncTask::ScopedRunnableMethodFactory<HostAVSession> m_tasks{this};
};

class HostAudio final : public ComClass<IZRAVMgr>
{
public:
    explicit HostAudio(const HostSettings& settings) : m_settings(settings) {}

    ComPtr<ZRRoomAVSession> GetRoomSession(uint64_t roomId) override { return Room(roomId).session; }
    ComPtr<IZRRoomAV> GetRoomAV(uint64_t roomId) override { return Room(roomId).av; }

    // Each room's objects, made on first use.
    struct RoomObjects
    {
        ComPtr<HostRoomAV> av;
        ComPtr<HostAVSession> session;
    };
    const RoomObjects& Room(uint64_t roomId);

    // Call this when the devices in the settings have changed.
    void TellDevicesChanged();

private:
    const HostSettings& m_settings;
    std::map<uint64_t, RoomObjects> m_rooms;
};
