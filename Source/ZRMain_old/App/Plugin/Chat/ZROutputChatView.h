#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"
#include "ZRMain_old/App/Ctrl/ZRUserMenuHelper.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ChatViewEx.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/ObjtPool.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatMessage.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatTips.h"

// A line of the room's chat needs nothing more than a plain item.
using CLiveRmViewItem = CViewItemBase;

// Shows what is said and announced in the room. The view itself announces users with a peerage who enter.
class ZROutputChatView final : public CChatViewEx
{
public:
    ZROutputChatView();
    ~ZROutputChatView() override { Destroy(); }

    void SetPlugin(IZRPlugin* plugin);
    void SetRoom(IZRRoom* room);

    // Adds the sender's marks and name, and below them as many whole elements as fit into 30 units.
    HRESULT AddChatMessage(IZRChatMessage& message, bool atTop = false);
    void AddPrompt(std::u16string_view text);
    // For a gift of free flowers.
    void AddGiftMessage(std::u16string_view sender, std::u16string_view receiver, uint32_t count);
    // See ZRCommonMessageCtrl.
    HRESULT AddCommonMessage(std::string_view description);

private:
    CViewItemBase& NewTextLine(int32_t type, int32_t lineSpacing, bool atTop = false);
    void AddSender(CViewItemBase& line, IZRChatMessage& message);
    void AddContent(CViewItemBase& line, IZRChatMessage& message);
    void AddControlLine(IQVFrame* control);
    void AnnouncePeer(IZRVisitor& visitor);

    std::unique_ptr<CViewItemBase> CreateItem(int32_t, uint32_t) override { return m_pool.GetObject(); }
    void DeleteItem(std::unique_ptr<CViewItemBase> item) override { m_pool.FreeObject(std::move(item)); }
    void ReleaseAllItems() override;
    void InitScrollBar() override;
    void OnLinkClick(const TRICHLINK& link) override;
    void OnLinkRClick(const TRICHLINK& link) override;
    void ShowTip(std::u16string_view text, const RECT& rect, uint32_t placementId) override;

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRRoom> m_room;
    ComPtr<IZRVisitorMgr> m_visitors;
    EventSink<IZRVisitorMgrEvt> m_visitorEvents;
    CObjtPool<CLiveRmViewItem> m_pool;
    ZRUserMenuHelper m_menu;
    ZRChatTips m_tips{*this};
};
