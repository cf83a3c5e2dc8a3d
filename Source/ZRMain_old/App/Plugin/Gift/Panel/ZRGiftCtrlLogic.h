#pragma once

#include "Platform/Core/Timer.h"
#include "ZRMain_old/App/Include/IZRBaseCtrl.h"
#include "ZRMain_old/App/Include/IZRGift.h"

// Turns quick clicks for the same gift, a combo, into few requests: the first at once, then each second those
// that have come meanwhile, and one to end it.
class ZRGiftCtrlLogic : public ComExtension<ZRGiftCtrlLogic, IZRBaseCtrlLogic>
{
public:
    static constexpr GUID clsid = "{CE48A9B8-A902-4B7A-A0DC-81D5B30B0854}"_guid;
    static constexpr GUID iid = "{C338EE92-5590-4DFB-A3F9-98BEA43F6503}"_guid;

    // A click that differs in anything ends the running combo, and begins another.
    void AddComboClick(const ZRGiftOrder& click);
    // False when none is running.
    bool EndCombo();

private:
    struct Combo
    {
        ZRGiftOrder click;
        uint32_t seq;
        uint32_t pendingClicks = 0;
        uint32_t totalClicks = 0;
    };

    void FlushCombo();
    void Send(bool isOver);

    std::optional<Combo> m_combo;
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { FlushCombo(); }};
};
