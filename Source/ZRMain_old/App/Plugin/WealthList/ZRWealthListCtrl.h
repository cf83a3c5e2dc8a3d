#pragma once

#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"
#include "ZRMain_old/App/Plugin/WealthList/CZRWealthListRequester.h"
#include "ZRMain_old/App/Plugin/WealthList/ZRWealthListItem.h"

// The room's wealth ranking as it stood when the user came in, or after the last gap in the line.
class ZRWealthListCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{7F61B3C8-4D2A-4E97-8B05-A9C3E6D1724F}"_guid;

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    void OnWealthListReady();

    WeakPtr<IZRPlugin> m_plugin;
    ZRRowList<ZRWealth, ZRWealthListItem> m_rows;
    CZRWealthListRequester m_requester{[this] { OnWealthListReady(); }};
};
