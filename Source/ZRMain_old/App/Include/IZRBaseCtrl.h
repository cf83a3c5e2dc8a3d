#pragma once

#include "Platform/Gui/IQVElement.h"

struct IZRBaseCtrl;

// The behaviour of a panel, apart from the control that shows it.
struct IZRBaseCtrlLogic : ComSelf<IZRBaseCtrlLogic>
{
    static constexpr GUID iid = "{653CE000-0A01-4795-8E1F-E31E59FACF9B}"_guid;

    void SetCtrl(IZRBaseCtrl* control) { m_control = control; }
    ComPtr<IZRBaseCtrl> GetCtrl() const { return m_control; }

private:
    ComPtr<IZRBaseCtrl> m_control;
};

// A panel of the room window. Control and logic hold each other, until `SetLogic(nullptr)` parts them: every
// owner does so before it lets go of the control.
struct IZRBaseCtrl : ComExtension<IZRBaseCtrl, IQVControl>
{
    static constexpr GUID iid = "{62EAA680-791A-4928-9759-87704354CC3B}"_guid;

    void SetLogic(IZRBaseCtrlLogic* logic)
    {
        if (!logic && m_logic)
            m_logic->SetCtrl(nullptr);
        m_logic = logic;
        if (logic)
            logic->SetCtrl(this);
    }
    ComPtr<IZRBaseCtrlLogic> GetLogic() const { return m_logic; }

private:
    ComPtr<IZRBaseCtrlLogic> m_logic;
};
