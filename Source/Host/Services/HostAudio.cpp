/*
 * Keeps the audio states of each room's microphone, player and users, and tells listeners of
 * changes. HostAudio makes a room's objects on first use, and HostRoomAV listens to the microphone
 * and the user objects, so that a change of VoiceOpen reaches the speakers. User objects belong to
 * their holders: the room keeps plain pointers, which the objects enter and remove themselves.
 */
#include "Host/Services/HostAudio.h"

void HostMicAudio::SetAccompany(bool on, std::u16string_view playerPath)
{
    m_accompany = playerPath;
    SetState(AudioState::Accompany, on);
}

void HostMicAudio::SetEnabled(bool enabled)
{
    SetState(AudioState::On, enabled);
    if (!enabled)
        SetState(AudioState::Speaking, 0);
}

bool HostMicAudio::CanSpeak()
{
    return IsMultiTypeStateOn(AudioState::VoiceOpen) && IsMultiTypeStateOn(AudioState::On) &&
           IsMultiTypeStateOn(AudioState::MicPresent);
}

HostUserAudio::HostUserAudio(HostRoomAV* room, uint64_t uid, const std::vector<AudioDevice>& devices)
    : HostAudioObject(devices),
      m_room(room),
      m_uid(uid)
{
    m_room->m_users[uid] = this;
    AddSink(m_room->m_voiceEvents);
}

// The object still holds m_room here, so the map and the speakers can be used. The voice is closed
// even if nobody disabled it before.
HostUserAudio::~HostUserAudio()
{
    m_room->m_users.erase(m_uid);
    m_room->speakers->SetVoiceOpen(m_uid, false);
}

HostRoomAV::HostRoomAV(const HostSettings& settings)
    : player(Make<HostAudioPlayer>(settings.speakers)),
      microphone(Make<HostMicAudio>(settings.microphones)),
      m_settings(settings)
{
    microphone->SetState(AudioState::MicPresent, !settings.microphones.empty());
    microphone->SetEnabled(true);
    player->SetEnabled(true);

    m_voiceEvents->OnMultiTypeStateChange = [this](IAudioLogic* voice, uint32_t type, int32_t value, int32_t)
    {
        if (type != AudioState::VoiceOpen)
            return;
        // The microphone gives no user here, and its voice counts as that of the signed-in user.
        const auto user = Query<IUserAudioLogic>(voice);
        speakers->SetVoiceOpen(user ? user->GetUid() : m_settings.uid, value);
    };
    microphone->AddSink(m_voiceEvents);
}

ComPtr<IAudioLogic> HostRoomAV::GetUserAudio(uint64_t uid)
{
    if (uid == m_settings.uid)
        return microphone;
    return FindUserAudio(uid);
}

ComPtr<HostUserAudio> HostRoomAV::FindUserAudio(uint64_t uid)
{
    if (uid == 0)
        return nullptr;
    if (const auto found = m_users.find(uid); found != m_users.end())
        return found->second;
    // The constructor enters the object in m_users without holding it, so it is gone again as soon
    // as the caller drops the result.
    return Make<HostUserAudio>(this, uid, m_settings.microphones);
}

std::vector<ComPtr<HostUserAudio>> HostRoomAV::GetUsers() const
{
    std::vector<ComPtr<HostUserAudio>> users;
    for (const auto& [uid, user] : m_users)
        users.push_back(user);
    return users;
}

void HostAVSession::SetState(int32_t state)
{
    // The new state is stored before the event, so a listener that calls GetState reads it.
    if (std::exchange(m_state, state) != state)
        Fire(&ZRRoomAVSessionEvt::OnStateChange, state);
}

const HostAudio::RoomObjects& HostAudio::Room(uint64_t roomId)
{
    RoomObjects& room = m_rooms[roomId];
    if (!room.av)
        room = {Make<HostRoomAV>(m_settings), Make<HostAVSession>()};
    return room;
}

void HostAudio::TellDevicesChanged()
{
    for (const auto& [id, room] : m_rooms)
    {
        // Presence comes first, so that CanSpeak is up to date when listeners hear of the devices.
        room.av->microphone->SetState(AudioState::MicPresent, !m_settings.microphones.empty());
        room.av->microphone->TellDevicesChanged();
        room.av->player->TellDevicesChanged();
    }
    Util::Core::FireExtensions(&IZRAVEvt::OnStateChange, this, IZRAVEvt::DevicesChanged, 0);
}
