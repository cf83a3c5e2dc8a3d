#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"
#include "ZRMain_old/App/Include/IZRCharmWealthRankingMgr.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// A row of a ranking. A click opens the card of the row's user.
class ZRRankingListItem : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{9182C5A5-EAAD-4F7A-974C-E13C172E7956}"_guid;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetData(const ZRCharmWealthRankingInfo& entry);

private:
    void ShowRank();

    WeakPtr<IZRPlugin> m_plugin;
    ZRCharmWealthRankingInfo m_entry;
    ZRHeadCtrlHelperBase m_headHelper;
    ComPtr<IQVImage> m_head;
    ComPtr<IQVImage> m_hat;
    ComPtr<IQVImage> m_rank;
    ComPtr<IQVLabel> m_rankNo;
    ComPtr<IQVLabel> m_name;
    ComPtr<IQVLabel> m_money;
};
