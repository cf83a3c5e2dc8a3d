#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// Somebody who can be mentioned, by a click.
class ZRAtPeerListItem : public ComExtension<ZRAtPeerListItem, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{7D4D25D4-CDF9-4DA3-A957-E483B7BD3C9F}"_guid;
    static constexpr GUID iid = "{6678C23E-5E4D-451B-AD19-04207A7612B2}"_guid;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetVisitor(IZRVisitor& visitor);

private:
    void Mention();

    WeakPtr<IZRPlugin> m_plugin;
    uint64_t m_uid = 0;
    ComPtr<IQVLabel> m_name;
    ZRHeadCtrlHelperBase m_head;
};
