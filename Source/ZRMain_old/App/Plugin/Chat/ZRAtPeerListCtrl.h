#pragma once

#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/Chat/ZRAtPeerListItem.h"

// The list of users who may be meant by the text after an "@". The list shows and hides the frame that it is
// built in, and grows upwards from the frame's bottom as far as the page has room.
class ZRAtPeerListCtrl : public ComExtension<ZRAtPeerListCtrl, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{1A9AE446-DD79-4E7A-A497-3A33D9120D62}"_guid;
    static constexpr GUID iid = "{E21D3A57-4DC8-4540-8BD2-209EE522534A}"_guid;

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    // If there is nobody to show, these functions hide the list and fail.
    HRESULT SearchByNick(std::u16string_view key);
    HRESULT ShowUsers(std::span<const uint64_t> uids);
    void HideList() { Show({}); }

    // The one whom a key would choose, at first the top one; null while the list is hidden.
    ComPtr<IZRVisitor> GetMarked() const;
    // Marks the next one, up or down, and scrolls to it.
    void MoveMark(int32_t step);

private:
    ComPtr<IZRVisitorMgr> GetVisitorMgr() const;
    HRESULT Show(ZRVisitors candidates);
    void ShowRow(ZRAtPeerListItem& row, IZRVisitor& visitor, size_t index);
    void FitHeight();

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IQVListView> m_view;
    int32_t m_marked = 0;
    ZRRowList<ComPtr<IZRVisitor>, ZRAtPeerListItem> m_rows;
};
