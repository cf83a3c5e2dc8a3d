#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRAdoreMgr.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Ctrl/ZRLiveAppButtonLogic.h"

// What the rows of both adore lists show: a head that opens the card, the name, and the live-app button.
class ZRAdoreListItem : public ControlBase<IQVControl>
{
public:
    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    virtual void SetInfo(const ZRAdoreInfo& entry);

    // Called when the entry is out of date, so that the page loads the list again.
    std::function<void()> onOutdated = [] {};

protected:
    HRESULT Build(std::u16string_view layout, IQVElement* parent);

private:
    WeakPtr<IZRPlugin> m_plugin;
    ZRHeadCtrlHelperBase m_head;
    ZRLiveAppButtonLogic m_liveApp{ZRLiveAppButtonLogic::AdoreList};
};

// A row for an admirer. The first three rows show their place.
class ZRAdoreMeListItem : public ZRAdoreListItem
{
public:
    static constexpr GUID clsid = "{B69FA995-636E-410E-9361-9D89D89FF3AE}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override;
    void SetInfo(const ZRAdoreInfo& entry) override;
};
