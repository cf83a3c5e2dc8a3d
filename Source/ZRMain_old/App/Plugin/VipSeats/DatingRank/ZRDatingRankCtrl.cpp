#include "ZRMain_old/App/Plugin/VipSeats/DatingRank/ZRDatingRankCtrl.h"

#include "Platform/Core/Log.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Ctrl/ZRDatingHat.h"

namespace
{
template <class... Values>
void Trace(std::u16string_view format, const Values&... values)
{
    Util::Log::Write(Util::Log::Information, u"ZRDatingRankCtrl", format, values...);
}
} // namespace

HRESULT ZRDatingRankCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:VipSeats.xml|DatingRank", parent)))
        return E_FAIL;
    m_hat = Find<IQVImage>(u"hat");
    m_number = Find<IQVLabel>(u"level");
    m_player = Find<IQVFlash>(u"advHat");
    if (!m_hat || !m_number)
        return Destroy(), E_FAIL;
    if (m_player)
        On(m_player, QVEvent::MovieCall,
           [this](IKZData* call)
           {
               if (IQVFlash::IsEndCall(call))
                   OnMovieEnd();
           });
    SetHidden(true);
    return S_OK;
}

void ZRDatingRankCtrl::SetLevel(uint32_t level)
{
    Trace(u"set level = %d", level);
    if (std::exchange(m_level, level) == level)
        return;
    SetHidden(level == 0);
    if (!m_player)
        return ShowLevel();
    if (level == 0)
    {
        m_isChanging = false;
        Trace(u"播放空动画");
        m_player->Stop();
    }
    else if (!std::exchange(m_isChanging, true))
    {
        Trace(u"show 过渡动画");
        ShowPictures(false);
        Play(u"guodu");
    }
}

void ZRDatingRankCtrl::OnMovieEnd()
{
    if (!std::exchange(m_isChanging, false))
        return;
    Trace(u"transmition done");
    ShowLevel();
    if (const uint32_t big = m_level / 100; big < ZRDatingHat::firstMoving || big > ZRDatingHat::highest)
        return;
    Trace(u"播放帽子等级动画");
    Play((m_gender == ZRGender::Male ? u"boy_lv" : u"girl_lv") + ZRDatingHat::GetName(m_level));
}

void ZRDatingRankCtrl::ShowLevel()
{
    m_hat->SetPicture(ZRDatingHat::GetPicture(m_level, m_gender));
    m_number->SetText(Format(u"L%u-%u", m_level / 100, m_level % 100));
    ShowPictures(true);
}

void ZRDatingRankCtrl::ShowPictures(bool show)
{
    m_hat->SetHidden(!show);
    m_number->SetHidden(!show);
}

void ZRDatingRankCtrl::Play(const std::u16string& movie)
{
    const std::u16string path = u"platformmisc:\\animation\\advhat\\" + movie + u".swf";
    Trace(u"get flash ur%s", path);
    m_player->Load(path);
    m_player->Play();
}
