#include "ZRMain_old/App/Plugin/VipSeats/DatingRank/ZRDatingRankCtrl.h"

#include "Platform/Core/Format.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"

namespace
{
// Hats move from this level on. Those above it are one for each level; below, small levels make a difference.
constexpr uint32_t firstMoving = 4;
constexpr uint32_t highest = 11;

// "5", or "3_2" where small levels 1 to 3, 4 to 6 and so on have hats of their own.
std::u16string HatOf(uint32_t level)
{
    const uint32_t big = level / 100;
    const uint32_t small = level % 100;
    if (big > firstMoving && big <= highest)
        return Format(u"%u", big);
    return Format(u"%u_%u", big, small ? (small - 1) / 3 + 1 : 1);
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
    if (std::exchange(m_level, level) == level)
        return;
    SetHidden(level == 0);
    if (!m_player)
        return ShowLevel();
    if (level == 0)
    {
        m_isChanging = false;
        m_player->Stop();
    }
    else if (!std::exchange(m_isChanging, true))
    {
        ShowPictures(false);
        Play(u"guodu");
    }
}

void ZRDatingRankCtrl::OnMovieEnd()
{
    if (!std::exchange(m_isChanging, false))
        return;
    ShowLevel();
    if (const uint32_t big = m_level / 100; big >= firstMoving && big <= highest)
        Play((m_gender == ZRGender::Male ? u"boy_lv" : u"girl_lv") + HatOf(m_level));
}

void ZRDatingRankCtrl::ShowLevel()
{
    m_hat->SetPicture(Format(u"platformres:App/DatingRank/pc_%s_cap%s.svg",
                             m_gender == ZRGender::Male ? u"boy" : u"girl", HatOf(m_level)));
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
    m_player->Load(u"platformmisc:\\animation\\advhat\\" + movie + u".swf");
    m_player->Play();
}
