#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod_old/Include/ZR/Kernel_old/ZRPeeragesInfo.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

struct IZRPeeragesTipCtrl : ComExtension<IZRPeeragesTipCtrl, IQVControl>
{
    static constexpr GUID iid = "{5227B7CD-5089-4A5A-9C95-FC86A83F2FCE}"_guid;

    // The info button opens its window in this plugin's room.
    virtual void SetPlugin(IZRPlugin* plugin) = 0;
    // For the own peerage: what was spent, and when it ends. For another's: what it takes to get it.
    virtual void SetInfo(const ZRPeeragesInfo& peerage, bool isOwn) = 0;
};

// A tip that explains a peerage's badge. The tip is as large as its texts.
class ZRPeeragesTipCtrl : public ControlBase<IZRPeeragesTipCtrl>
{
public:
    static constexpr GUID clsid = "{79DFFAA2-B0DD-4C30-8860-57D4E5DBE1DB}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void SetPlugin(IZRPlugin* plugin) override { m_plugin = plugin; }
    void SetInfo(const ZRPeeragesInfo& peerage, bool isOwn) override;

private:
    // Hides the line if the text is empty.
    void ShowLine(std::u16string_view name, std::u16string_view text);
    void OpenDescription();

    WeakPtr<IZRPlugin> m_plugin;
};
