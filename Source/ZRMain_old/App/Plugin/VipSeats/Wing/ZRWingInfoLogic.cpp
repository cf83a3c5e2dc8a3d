#include "ZRMain_old/App/Plugin/VipSeats/Wing/ZRWingInfoLogic.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/MovieServer.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"

ZRWingInfoLogic::ZRWingInfoLogic()
{
    m_seatEvents->OnUserChange = [this](IZRSeat*, IZRUser*) { OnUserChange(); };
    m_userEvents->OnUserInfoChanged = [this](IZRUser*) { m_update.SetTimeout(1); };
}

void ZRWingInfoLogic::Init(IQVFrame* frame, IZRSeat* seat)
{
    m_frame = frame;
    m_seat = seat;
    m_seatEvents.SetEvtSrc(seat, true);
    OnUserChange();
}

void ZRWingInfoLogic::OnUserChange()
{
    const auto user = m_seat->GetUser();
    Util::Log::Write(Util::Log::Information, u"ZRWing", u"SetSeat seatid=%u, uid=%llu", m_seat->GetId(),
                     user ? user->GetUid() : 0);
    m_userEvents.SetEvtSrc(user, true);
    m_update.SetTimeout(1);
}

void ZRWingInfoLogic::Update()
{
    const auto user = m_seat->GetUser();
    const bool isHost = m_seat->GetSeatType() == ZRSeatType::Host;
    const WingInfo wing = !user ? WingInfo() : isHost ? user->GetHostWing() : user->GetVipWing();
    if (wing.flashUrl == m_playing)
        return;
    if (IsOnMovieServer(wing.flashUrl))
        Play(wing.flashUrl);
    else
        Stop();
}

void ZRWingInfoLogic::Play(const std::u16string& movie)
{
    if (!m_frame)
        return;
    if (!m_player)
    {
        m_player = Make<IQVFlash>();
        m_player->SetFillParent(true);
        m_player->Create(m_frame);
        m_listener.On(m_player, QVEvent::MovieCall,
                      [this](IKZData* data)
                      {
                          if (IQVFlash::IsEndCall(data))
                              Stop();
                      });
    }
    m_playing = movie;
    Announce(true);
    m_frame->SetHidden(false);
    const std::u16string file = CachedHttpDownload::GetCachePath(movie);
    m_player->Load(FS::IsFileExist(file) ? file : movie);
    m_player->Play();
}

void ZRWingInfoLogic::Stop()
{
    if (m_playing.empty())
        return;
    m_playing.clear();
    m_player->Stop();
    m_frame->SetHidden(true);
    Announce(false);
}

void ZRWingInfoLogic::Announce(bool show)
{
    if (m_seat->GetSeatType() == ZRSeatType::Host)
        Util::Core::FireExtensions(&IFullScreenAnimationEventExt::OnShowHostWing, show);
}
