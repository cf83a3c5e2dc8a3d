#pragma once

#include "Platform/Core/Timer.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/Animation/ElementAnimations.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// A bubble with a text, which closes by itself. Give it its text, then an owner, and show it; modal or not.
class ZRTimedMsgBox : public ControlBase<IQVPopupWin>
{
public:
    // The time runs from this call. After a failure there is nothing to show.
    HRESULT ShowText(std::u16string_view text, uint32_t milliseconds);

protected:
    explicit ZRTimedMsgBox(std::u16string_view layout) : m_layout(layout) {}

    virtual void OnTimeUp() { Close(); }

private:
    const std::u16string_view m_layout;
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { OnTimeUp(); }};
};

class ZRAdoreMsgBox : public ZRTimedMsgBox
{
public:
    static constexpr GUID clsid = "{53BA972A-494F-4B2C-A208-F82E9429CC47}"_guid;

    ZRAdoreMsgBox() : ZRTimedMsgBox(u"platformxtml:Adore\\Adore.xml|AdoreSuccWnd") {}
};

// A bubble that fades out for a second when its time is over.
class ZRVipSeatAdoreMsgBox : public ZRTimedMsgBox, private AnimationDelegate
{
public:
    static constexpr GUID clsid = "{BE8F50B2-9933-450C-8BFE-944111DFC8E7}"_guid;

    ZRVipSeatAdoreMsgBox();

private:
    void OnTimeUp() override;
    void OnAnimationStep(Animation* fade) override;

    TweenAnimation m_fade;
    CKZTimerCallbackPtr m_faded{[this](uint32_t) { Close(); }};
};
