#include "ZRMain_old/App/Plugin/VipSeats/Wing/ZRWingInfoLogic.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"

namespace
{
// Which movie is played, other people decide: it comes from the room's own server, or not at all.
bool IsOwnMovie(std::u16string_view address)
{
    const std::u16string server = KZLoadString(u"URL_Movies", u"platform");
    return !server.empty() && address.starts_with(server + u"/");
}
} // namespace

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
    m_userEvents.SetEvtSrc(m_seat->GetUser(), true);
    m_update.SetTimeout(1);
}

void ZRWingInfoLogic::Update()
{
    const auto user = m_seat->GetUser();
    const bool isHost = m_seat->GetSeatType() == ZRSeatType::Host;
    const WingInfo wing = !user ? WingInfo() : isHost ? user->GetHostWing() : user->GetVipWing();
    if (wing.flashUrl == m_playing)
        return;
    if (IsOwnMovie(wing.flashUrl))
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
                          if (data &&
                              data->GetText("request").find(u"flashAnimateEnd") != std::u16string::npos)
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
