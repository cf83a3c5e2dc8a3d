#include "ZRMain_old/App/Plugin/VipSeats/EmotionFace/ZRShowEmotionCtrlLogic.h"

ZRShowEmotionCtrlLogic::ZRShowEmotionCtrlLogic()
{
    m_faceEvents->OnReceiveEmotionFace = [this](IZREmotionFaceMgr* faces, uint32_t faceId, uint64_t sender)
    {
        if (sender != 0 && sender == m_uid)
            ShowFace(faces->GetFacePicFile(faceId));
    };
}

void ZRShowEmotionCtrlLogic::Init(IQVElement* control)
{
    m_face = control->FindByName<IQVAnimation>(u"EmotionFace");
    if (m_face)
        m_faceEvents.SetEvtSrc(Util::Core::GetService<IZREmotionFaceMgr>());
}

void ZRShowEmotionCtrlLogic::SetUserId(uint64_t uid)
{
    if (std::exchange(m_uid, uid) != uid && IsShowing())
        HideFace();
}

void ZRShowEmotionCtrlLogic::ShowFace(const std::u16string& file)
{
    constexpr uint64_t showTime = 3000;
    if (file.empty())
        return;
    m_face->Load(file);
    m_face->SetHidden(false);
    m_end.SetTimeout(showTime);
}

void ZRShowEmotionCtrlLogic::HideFace()
{
    m_end.Erase();
    m_face->SetHidden(true);
    m_face->Load({});
}
