#include "VUdod_old/Kernel/RoomMgr/ZRSeat.h"

#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/types.pb.h"

ZRSeat::ZRSeat(uint64_t roomId, ZRSeatType type, uint32_t id) : m_roomId(roomId), m_type(type), m_id(id) {}

ZRSeat::~ZRSeat() { SetEnabled(false, false); }

// The seat is up to date before its first event.
bool ZRSeat::Update(const mavu::love::VipUser& seat, IZRUser* user, const ZRHatContribInfos& hats)
{
    const bool isNewUser = user != m_user.Get();
    if (isNewUser)
        ChangeUser(user);
    m_audioAuth = seat.mic_status();
    SetEnabled(m_audioAuth, seat.video_status());
    m_swfId = seat.swf_id();
    m_datingLevel = seat.dating_level_new();
    if (m_datingLevel)
        m_hats = hats;
    uint64_t oldLover = std::exchange(m_loverUserId, seat.love_uid());

    if (isNewUser && std::exchange(oldLover, 0))
        Fire(&IZRSeatEvt::OnLoverChange, this, 0);
    if (isNewUser)
        Fire(&IZRSeatEvt::OnUserChange, this, m_user.Get());
    if (m_loverUserId != oldLover)
        Fire(&IZRSeatEvt::OnLoverChange, this, m_loverUserId);
    Fire(&IZRSeatEvt::OnDatingLevelChange, this, m_datingLevel, m_hats);
    return isNewUser;
}

void ZRSeat::SilenceUnless(uint64_t uid)
{
    if (m_user && m_user->GetUid() != uid)
        SetEnabled(false, false);
}

void ZRSeat::ChangeUser(IZRUser* user)
{
    m_user = user;
    // Until the profile has come, the row of the seat tells the user's gender.
    if (user && m_type != ZRSeatType::Host && user->GetGender() == ZRGender::Unknown)
        user->SetGender(uint32_t(m_type));
    m_audioLogic = user ? ZRUtil::AV::GetUserAudioLogic(m_roomId, user->GetUid()) : nullptr;
    m_camera = user ? ZRUtil::AV::GetUserCamera(m_roomId, user->GetUid()) : nullptr;
}

// The signed-in user's microphone has two switches: SetVoiceOpen belongs to the seat, SetEnabled to the user.
void ZRSeat::SetEnabled(bool audio, bool video)
{
    if (const auto ownMic = Query<IMicAudioLogic>(m_audioLogic))
        ownMic->SetVoiceOpen(audio);
    else if (m_audioLogic)
        m_audioLogic->SetEnabled(audio);
    if (m_camera)
        m_camera->SetEnabled(video);
}

void ZRSeat::ShowFourLevelHat(bool show) { Fire(&IZRSeatEvt::OnFourLevelHatShow, show); }

ComPtr<IZRUser> ZRSeat::GetUser() { return m_user; }

ComPtr<IAudioLogic> ZRSeat::GetAudioLogic() { return m_audioLogic; }

ComPtr<IZRCamera> ZRSeat::GetCamera() { return m_camera; }

std::u16string ZRSeat::ToString()
{
    return Format(u"%s@name:%s;id:%u", Util::Misc::GetTypeName(this), m_name, m_id);
}
