#pragma once

#include "VUdod/Include/ZR/Core/IZRAppContext.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"

// The base of every plugin. A feature builds its controls in OnInit and takes them down in OnUninit:
//
//     class ZRGiftPlugin final : public ComClass<IZRPluginImpl<>>
//     {
//         void OnInit() override { m_panel->Create(GetPluginCenter()->GetRegion(ZRRegion::Gift)); }
//         …
//
// Controls that need their plugin hold it as a WeakPtr.
template <class Interface = IZRPlugin>
class IZRPluginImpl : public IWeakableComObjImpl<Interface>
{
public:
    void Init(IZRPluginCenter* center) final
    {
        m_center = center;
        OnInit();
    }
    void Uninit() final
    {
        m_dependents.Fire(&IZRPluginEvt::OnUninit);
        OnUninit();
        m_center = nullptr;
    }
    bool TellUninit(IZRPluginEvt* sink) final
    {
        if (m_center)
            m_dependents.Add(sink);
        return m_center;
    }
    ComPtr<IZRPluginCenter> GetPluginCenter() final { return m_center; }
    ComPtr<IZRRoom> GetRoom() final { return m_center ? m_center->GetRoom() : nullptr; }
    ComPtr<IZRAppContext> GetAppContext() final { return m_center ? m_center->GetAppContext() : nullptr; }

protected:
    virtual void OnInit() = 0;
    virtual void OnUninit() {}

private:
    ComPtr<IZRPluginCenter> m_center;
    SinkList<IZRPluginEvt> m_dependents;
};
