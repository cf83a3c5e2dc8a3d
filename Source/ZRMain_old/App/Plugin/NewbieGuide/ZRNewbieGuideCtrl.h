#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// Five pictures of the room, each with a few words. It shows and hides the frame in which it lies: that is
// what others look at, who wait for the guide's end.
class ZRNewbieGuideCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{60BD1445-9BD2-44AA-87A2-6DA6EED4F930}"_guid;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // From the first picture.
    void ShowGuide();

private:
    void ShowNextPicture();
    void ShowWords();
    void HideGuide();

    WeakPtr<IZRPlugin> m_plugin;
    uint32_t m_picture = 0; // counts from 1
};
