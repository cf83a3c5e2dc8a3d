#pragma once

#include "ZRMain_old/App/Ctrl/ZRPager.h"
#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListItem.h"

// The page of the visitors' tab. Shows the part of the list that the room's visitor manager has loaded, and
// asks the manager for the previous or next part.
class ZRVisitorListCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{A9D9EED7-6E3E-4673-B505-CC89C157C302}"_guid;

    ZRVisitorListCtrl();

    // To be called before Create.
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
