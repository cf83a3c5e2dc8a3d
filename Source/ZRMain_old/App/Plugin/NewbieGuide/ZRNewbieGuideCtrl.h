#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// Five pictures of the room, each with a few words. The guide shows and hides the frame in which it lies,
// because other features look at that frame to see whether the guide has ended.
class ZRNewbieGuideCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{60BD1445-9BD2-44AA-87A2-6DA6EED4F930}"_guid;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // Starts with the first picture.
    void ShowGuide();

private:
    void ShowNextPicture();
    void ShowWords();
    void HideGuide();

    WeakPtr<IZRPlugin> m_plugin;
    uint32_t m_picture = 0; // counts from 1
};
