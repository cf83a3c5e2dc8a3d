#include "ZRMain_old/App/ZRPluginCenter.h"

#include "Platform/Gui/IQVTabCtrl.h"
#include "ZRMain_old/App/Include/IZRLotteryPlugin.h"

ZRPluginCenter::ZRPluginCenter(std::vector<ZRPluginRow> plugins) : m_table(std::move(plugins)), m_tasks(this)
{
}

void ZRPluginCenter::Init(IZRRoom* room, IZRMainWnd* window, IZRAppContext* context)
{
    if (m_mainWnd)
        return;
    m_mainWnd = window;
    m_room = room;
    m_appContext = context;
    for (const ZRPluginRow& row : m_table)
        if (row.delay)
            m_tasks.Post(row.delay, &ZRPluginCenter::AddPlugin, row);
        else
            AddPlugin(row);
    BindRightTabs();
}

void ZRPluginCenter::AddPlugin(ZRPluginRow row)
{
    // An earlier plugin may have ended the session.
    if (!m_mainWnd)
        return;
    const auto plugin = row.create();
    m_plugins[row.key] = plugin;
    plugin->Init(this);
}

void ZRPluginCenter::BindRightTabs()
{
    const auto tabs = Query<IQVTabCtrl>(GetRegion(ZRRegion::RightTabCtrl));
    const auto panel = GetRegion(ZRRegion::RightPanel);
    if (!tabs || !panel)
        return;
    const auto speakers = tabs->FindByName(u"TB_SpeakerList");
    ShowSpeakerListTab(speakers && !speakers->IsHidden());
    tabs->SetPageContainer(panel->FindByName<IQVFrame>(u"PageContainer"));
}

void ZRPluginCenter::Uninit()
{
    m_tasks.RevokeAll();
    const auto plugins = m_plugins;
    for (const auto& [key, plugin] : plugins)
        plugin->Uninit();
    m_plugins.clear();
    m_mainWnd = nullptr;
    m_room = nullptr;
    m_appContext = nullptr;
}

ComPtr<IZRPlugin> ZRPluginCenter::GetPlugin(ZRPluginKey key)
{
    const auto found = m_plugins.find(key);
    return found == m_plugins.end() ? nullptr : found->second;
}

ComPtr<IQVFrame> ZRPluginCenter::GetRegion(ZRRegion region)
{
    return m_mainWnd ? m_mainWnd->GetRegion(region) : nullptr;
}

// The lottery's entrance has a place unless that of the recharge activity is there.
void ZRPluginCenter::SetEntranceState(ZRPluginKey key, int32_t state)
{
    m_entranceStates[key] = state;
    if (key != ZRPluginKey::Lottery || !state || m_entranceStates[ZRPluginKey::ChargeActivity])
        return;
    if (const auto lottery = Query<IZRLotteryPlugin>(GetPlugin(ZRPluginKey::Lottery)))
        lottery->PlaceEntrance();
}

int32_t ZRPluginCenter::GetEntranceOffset(ZRPluginKey) { return 300; }

// A tab is seen only with its plugin, and the selected one is always among those that are seen.
void ZRPluginCenter::ShowSpeakerListTab(bool show)
{
    struct Tab
    {
        std::u16string_view name;
        ZRPluginKey plugin;
        int32_t widthAmongThree;
        int32_t widthAmongTwo;
    };
    constexpr Tab rightTabs[] = {{u"TB_Chat", ZRPluginKey::Chat, 80, 120},
                                 {u"TB_VisitorList", ZRPluginKey::VisitorList, 80, 120},
                                 {u"TB_SpeakerList", ZRPluginKey::SpeakerList, 80, 0}};
    constexpr int32_t height = 32;

    const auto tabs = Query<IQVTabCtrl>(GetRegion(ZRRegion::RightTabCtrl));
    if (!tabs)
        return;
    std::optional<int32_t> firstSeen;
    for (int32_t index = 0; index < std::ssize(rightTabs); ++index)
    {
        const Tab& tab = rightTabs[index];
        const auto label = tabs->FindByName<IQVLabel>(tab.name);
        if (!label)
            continue;
        const int32_t width = show ? tab.widthAmongThree : tab.widthAmongTwo;
        label->SetSize(width, height);
        label->SetHidden(width == 0 || !m_plugins.contains(tab.plugin));
        if (!firstSeen && !label->IsHidden())
            firstSeen = index;
    }
    if (const auto selected = tabs->GetSelectedTab(); firstSeen && (!selected || selected->IsHidden()))
        tabs->SelectTab(*firstSeen);
}
