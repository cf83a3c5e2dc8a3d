#pragma once

#include "Platform/Core/MessageLoop.h"
#include "VUdod/Include/ZR/Core/IZRAppContext.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "ZRMain_old/App/Include/IZRPluginCenter.h"
#include "ZRMain_old/App/Plugin/PluginTable.h"

class ZRPluginCenter : public ComClass<IZRPluginCenter>
{
public:
    static constexpr GUID clsid = "{3D48666B-B57F-42D6-BE8D-91E77BDAB6A6}"_guid;

    explicit ZRPluginCenter(std::vector<ZRPluginRow> plugins = PluginTable());

    void Init(IZRRoom* room, IZRMainWnd* window, IZRAppContext* context) override;
    void Uninit() override;

    ComPtr<IZRRoom> GetRoom() override { return m_room; }
    ComPtr<IZRMainWnd> GetMainWnd() override { return m_mainWnd; }
    ComPtr<IZRAppContext> GetAppContext() override { return m_appContext; }
    ComPtr<IZRPlugin> GetPlugin(ZRPluginKey key) override;
    ComPtr<IQVFrame> GetRegion(ZRRegion region) override;

    void SetEntranceState(ZRPluginKey key, int32_t state) override;
    int32_t GetEntranceOffset(ZRPluginKey key) override;
    void ShowSpeakerListTab(bool show) override;

private:
    void AddPlugin(ZRPluginRow row);
    void BindRightTabs();

    const std::vector<ZRPluginRow> m_table;
    // Null while there are no plugins.
    ComPtr<IZRMainWnd> m_mainWnd;
    ComPtr<IZRRoom> m_room;
    ComPtr<IZRAppContext> m_appContext;
    std::map<ZRPluginKey, ComPtr<IZRPlugin>> m_plugins;
    std::map<ZRPluginKey, int32_t> m_entranceStates;
    AsyncTask::ScopedRunnableMethodFactory<ZRPluginCenter> m_tasks;
};
