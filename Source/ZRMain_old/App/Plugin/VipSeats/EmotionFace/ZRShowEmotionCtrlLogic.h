#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVAnimation.h"
#include "ZRMain_old/App/Include/IZREmotionFaceMgr.h"

// Plays on a seat ("EmotionFace") the faces that its user sends.
class ZRShowEmotionCtrlLogic
{
public:
    ZRShowEmotionCtrlLogic();

    void Init(IQVElement* control);
    // 0 for an empty seat. A face that is shown disappears with the user who sent it.
    void SetUserId(uint64_t uid);
    bool IsShowing() const { return m_face && !m_face->IsHidden(); }

private:
    void ShowFace(const std::u16string& file);
    void HideFace();

    uint64_t m_uid = 0;
    ComPtr<IQVAnimation> m_face;
    EventSink<IZREmotionFaceMgrEvt> m_faceEvents;
    CKZTimerCallbackPtr m_end{[this](uint32_t) { HideFace(); }};
};
