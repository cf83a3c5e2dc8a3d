#pragma once

#include "ZRMain_old/App/Ctrl/ZRPager.h"
#include "ZRMain_old/App/Ctrl/ZRRowList.h"
#include "ZRMain_old/App/Plugin/Profile/Adore/ZRAdoreOtherListItem.h"

// The page of an adore list on the own card, with five users at a time.
template <class Row>
class ZRAdorePage : public ControlBase<IQVControl>
{
public:
    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // Loads the current part of the list again; at first, the first one.
    void Refresh() { m_pager.Retry(); }

protected:
    struct Plan
    {
        ZRAdoreNeedType needType;
        std::u16string_view layout, listView, rowFrame;
        bool locksClickedButton; // while a page loads; if false, the other button is locked
    };
    explicit ZRAdorePage(const Plan& plan) : m_plan(plan) {}

    void OnDestroy() override { m_events.ResetEvtSrc(); }

private:
    HRESULT Turn(bool forward);
    void OnAdoreList(uint32_t pageNo, uint32_t code);

    const Plan m_plan;
    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRAdoreMgr> m_adores;
    ZRRowList<ZRAdoreInfo, Row> m_rows;
    ZRPager m_pager;
    EventSink<IZRAdoreMgrEvt> m_events;
};

class ZRAdoreMePage : public ZRAdorePage<ZRAdoreMeListItem>
{
public:
    static constexpr GUID clsid = "{69AEEE60-6030-45E8-9260-28E6ED0ED35D}"_guid;
    ZRAdoreMePage();
};

class ZRAdoreOtherPage : public ZRAdorePage<ZRAdoreOtherListItem>
{
public:
    static constexpr GUID clsid = "{29E30F55-D80B-4386-B714-96F94D22E1F4}"_guid;
    ZRAdoreOtherPage();
};

extern template class ZRAdorePage<ZRAdoreMeListItem>;
extern template class ZRAdorePage<ZRAdoreOtherListItem>;
