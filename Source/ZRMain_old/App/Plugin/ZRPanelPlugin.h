#pragma once

#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// A feature that is one control in a region of the room window. The control gets the plugin before it is
// created.
template <class Control, ZRRegion region, class Interface = IZRPlugin>
class ZRPanelPlugin : public ComClass<IZRPluginImpl<Interface>>
{
protected:
    void OnInit() override
    {
        m_control = Make<Control>();
        m_control->SetPlugin(this);
        m_control->Create(this->GetPluginCenter()->GetRegion(region));
    }
    void OnUninit() override
    {
        m_control->Destroy();
        m_control = nullptr;
    }

private:
    ComPtr<Control> m_control;
};
