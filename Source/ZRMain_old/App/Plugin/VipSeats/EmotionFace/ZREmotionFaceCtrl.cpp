#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZREmotionFaceCtrl.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVImage.h"
#include "VUdod/Base/Util/Core.h"
#include "ZRMain_old/App/Include/IZREmotionFaceMgr.h"

namespace
{
// Milliseconds.
constexpr uint64_t sendInterval = 8000;
constexpr uint64_t countdownStep = 800;
} // namespace

HRESULT ZREmotionFaceCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:VipSeats.xml|EmotionFaceCtrl", parent)))
        return E_FAIL;
    m_scroll = Find(u"FaceScroll");
    m_facePanel = Find(u"EmotonFacePanel");
    m_tipPanel = Find(u"TipsPanel");
    m_tip = Find<IQVLabel>(u"TipsTxt");
    if (m_scroll && m_facePanel && m_tipPanel && m_tip)
        return S_OK;
    Destroy();
    return E_FAIL;
}

void ZREmotionFaceCtrl::OnDestroy()
{
    m_countdown.Erase();
    m_busyEnd.Erase();
}

HRESULT ZREmotionFaceCtrl::CreateEmotionItem()
{
    if (!m_facePanel->GetChildren().empty())
        return S_OK;
    const auto faces = Util::Core::GetService<IZREmotionFaceMgr>();
    const bool isReady = faces && faces->IsReady();
    const auto ids = isReady ? faces->GetFaceIds() : std::vector<uint32_t>();
    if (ids.empty())
    {
        Util::Log::Write(Util::Log::Failure, u"EmotionFace", u"%s",
                         isReady ? u"Emotion Image ID is 0" : u"Emotion Image download not finished");
        ShowTip(KZLoadString(u"EmtionDownFail"));
        return E_FAIL;
    }

    for (const uint32_t id : ids)
    {
        const auto button = Util::QV::CreateElementByXtml<IQVButton>(
            u"platformxtml_old:VipSeats.xml|EmotionFaceButton", m_facePanel);
        if (!button)
            return E_FAIL;
        button->SetText(faces->GetFaceName(id));
        if (const auto preview = button->FindByName<IQVImage>(u"preview"))
            preview->SetPicture(faces->GetFacePreviewFile(id));
        On(button, QVEvent::Click, [this, id] { OnFaceClick(id); });
    }
    const SIZE most = m_scroll->GetSize();
    m_scroll->SetSize(most.cx, std::min(most.cy, m_facePanel->GetSize().cy));
    ShowFaces();
    return S_OK;
}

void ZREmotionFaceCtrl::OnFaceClick(uint32_t faceId)
{
    if (GetWait() > 0)
        return ShowBusy();
    m_lastSend = Clock::Now64();
    if (const auto faces = Util::Core::GetService<IZREmotionFaceMgr>())
        faces->SendEmotionFace(m_roomId, ZRUtil::Core::GetSelfUid(), faceId);
    SetHidden(true);
}

uint64_t ZREmotionFaceCtrl::GetWait() const
{
    return m_lastSend ? sendInterval - std::min(Clock::Now64() - *m_lastSend, sendInterval) : 0;
}

void ZREmotionFaceCtrl::ShowBusy()
{
    // The picker keeps its size, or it would leave the pointer and close.
    const SIZE size = GetSize();
    m_tipPanel->SetSize(size.cx, size.cy);
    ShowTip(KZLoadString(u"EmtionSendBusy"));
    m_busyEnd.SetTimeout(GetWait());
    m_countdown.SetInterval(countdownStep);
}

void ZREmotionFaceCtrl::ShowCountdown()
{
    m_tip->SetText(Format(KZLoadString(u"EmotionWait"), int32_t(GetWait() / 1000 + 1)));
}

void ZREmotionFaceCtrl::ShowTip(std::u16string_view text)
{
    m_tip->SetText(text);
    m_tipPanel->SetHidden(false);
    m_scroll->SetHidden(true);
}

void ZREmotionFaceCtrl::ShowFaces()
{
    m_countdown.Erase();
    m_scroll->SetHidden(false);
    m_tipPanel->SetHidden(true);
}
