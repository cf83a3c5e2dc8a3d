#pragma once

#include "ZRMain_old/App/Ctrl/ZRPager.h"
#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListItem.h"

// The page of the visitors' tab. It shows whichever page the room's visitor manager holds, and asks it for
// the one before or after.
class ZRVisitorListCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{A9D9EED7-6E3E-4673-B505-CC89C157C302}"_guid;

    ZRVisitorListCtrl();

    // Before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

private:
    void OnDestroy() override;

    HRESULT FetchPreviousPage();
    HRESULT FetchNextPage();
    void OnVisitorList(uint32_t pageNo, uint32_t code);

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRVisitorMgr> m_visitors;

    ZRRowList<ComPtr<IZRVisitor>, ZRVisitorListItem> m_rows;
    ZRPager m_pager;
    EventSink<IZRVisitorMgrEvt> m_visitorEvents;
};
