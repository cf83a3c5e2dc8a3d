#include "ZRMain_old/App/Ctrl/WebView/ZRScriptBridge.h"

#include "Platform/Core/Digits.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRWebView.h"
#include "ZRMain_old/App/Include/IZRActivityLayerPlugin.h"
#include "ZRMain_old/App/Include/IZRPayWindowMgr.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
ComPtr<IZRActivityLayerPlugin> GetLayers(IZRPlugin* plugin)
{
    return ZRAppUtil::GetPlugin<IZRActivityLayerPlugin>(plugin, ZRPluginKey::ActivityLayer);
}

// The place of an element in the room window; that of the window itself if no element has this name.
std::u16string DescribePlace(IQVElement* window, std::u16string_view name)
{
    if (!window)
        return {};
    const auto element = window->FindByName(name);
    const RECT place = (element ? element.Get() : window)->GetRectInWindow();
    return Format(u"%d,%d,%d,%d", place.left, place.top, place.right, place.bottom);
}

// Only numbers get into the link.
void OpenRoom(std::u16string_view roomId, std::u16string_view uin)
{
    const auto room = Util::Text::ToNumber<uint32_t>(roomId);
    const auto user = Util::Text::ToNumber<uint64_t>(uin);
    if (!room || !user)
        return;
    const std::u16string name = KZLoadString(u"AppName");
    const std::u16string link =
        Format(u"corvane://StartupApp/?subcmd=Vespera&operate=OpenRoom&loadingshow=0&appName=%s"
               u"&extParam=%s&roomId=%u&fuin=%I64u&fromid=%u",
               Util::Text::ToHex(Util::Convert::GbkFromWS(name)), Util::Text::ToHex("&uiType=1"), *room,
               *user, ZRUtil::Core::GetFromId());
    ZRAppUtil::OpenAppLink(link);
}
} // namespace

struct ZRScriptBridge::Call
{
    ZRScriptBridge& bridge;
    IZRPlugin* plugin;
    const std::vector<std::u16string>& texts;
    KZValue& result;
};

struct ZRScriptBridge::Function
{
    std::u16string_view name;
    // With fewer texts a call does nothing.
    size_t textCount;
    void (*run)(const Call& call);
    bool isAlsoOwners = false;
};

const ZRScriptBridge::Function ZRScriptBridge::functions[] = {
    {u"OpenUserInfoCard", 1,
     [](const Call& call)
     {
         if (const auto uid = Util::Text::ToNumber<uint64_t>(call.texts[0]); uid && *uid)
             ZRAppUtil::ShowProfileCard(call.plugin, *uid);
     }},
    {u"OpenChargeWindow", 0,
     [](const Call& call)
     {
         if (const auto window = Util::Core::GetService<IZRPayWindowMgr>())
             window->ShowPayWindow(ZRPayPage::Default, call.texts.empty() ? u"" : call.texts[0]);
     }},
    {u"UpdateBalance", 0, [](const Call&) { ZRGift::OnReward(); }},
    {u"GetLayoutByName", 1,
     [](const Call& call)
     { call.result = DescribePlace(ZRAppUtil::GetMainWnd(call.plugin), call.texts[0]); }},
    {u"OpenCorvaneUri", 0, nullptr, true},
    {u"OpenRoom", 2,
     [](const Call& call)
     {
         // Opening another room closes the page, so that waits until the page's call has returned.
         call.bridge.Post([room = call.texts[0], uin = call.texts[1]](IZRPlugin*) { OpenRoom(room, uin); });
     }},
    {u"RegisterJsPush", 1,
     [](const Call& call)
     {
         call.bridge.m_pushes.insert(call.texts[0]);
         call.result = true;
     }},
    {u"UnRegisterJsPush", 1,
     [](const Call& call)
     {
         call.bridge.m_pushes.erase(call.texts[0]);
         call.result = true;
     }},
    {u"GetCurrentHostUid", 0, [](const Call& call) { call.result = ZRAppUtil::GetHostUidText(call.plugin); }},
    {u"GetCurrentRoomId", 0, [](const Call& call) { call.result = ZRAppUtil::GetRoomIdText(call.plugin); }},
    {u"ShowWindows", 1,
     [](const Call& call)
     {
         // The new window may take the place of the page that asks, so it opens after the call.
         call.bridge.Post(
             [configuration = call.texts[0]](IZRPlugin* plugin)
             {
                 if (const auto layers = GetLayers(plugin))
                     layers->ShowWindows(configuration);
             });
     }},
    {u"ShowElement", 1, [](const Call& call) { ShowLayer(call, true); }},
    {u"HideElement", 1, [](const Call& call) { ShowLayer(call, false); }},
    {u"DestroyElement", 1,
     [](const Call& call)
     {
         if (const auto layers = GetLayers(call.plugin))
             layers->DestroyLayer(call.texts[0]);
     }},
    {u"CloseWindow", 0,
     [](const Call& call)
     {
         if (call.bridge.m_view.onCloseWindow)
             call.bridge.m_view.onCloseWindow();
         else if (const auto window = call.bridge.m_view.GetOwnerWin())
             window->Close();
     },
     true},
};

void ZRScriptBridge::ShowLayer(const Call& call, bool show)
{
    if (const auto layers = GetLayers(call.plugin))
        layers->ShowLayer(call.texts[0], show);
}

ZRScriptBridge::ZRScriptBridge(ZRWebView& view, IZRPlugin* plugin) : m_view(view), m_plugin(plugin)
{
    m_date->OnHostChanged = [this](IZRDatingProcess*, IZRUser* host) { OnHostChanged(host); };
    m_date.SetEvtSrc(ZRAppUtil::GetDatingProcess(plugin));
}

std::vector<std::u16string> ZRScriptBridge::GetFunctions()
{
    std::vector<std::u16string> names;
    for (const Function& function : functions)
        names.emplace_back(function.name);
    return names;
}

std::vector<std::u16string> ZRScriptBridge::GetTexts(const std::vector<KZValue>& arguments)
{
    std::vector<std::u16string> texts;
    for (const KZValue& argument : arguments)
    {
        if (!argument.IsText())
            break;
        texts.push_back(argument.Text());
    }
    return texts;
}

bool ZRScriptBridge::Invoke(std::u16string_view name, const std::vector<KZValue>& arguments, KZValue* result)
{
    const auto plugin = m_plugin.Lock();
    const auto function = std::ranges::find(functions, name, &Function::name);
    if (!plugin || function == std::end(functions))
        return false;
    const std::vector<std::u16string> texts = GetTexts(arguments);
    if (function->run && texts.size() >= function->textCount)
        function->run({*this, plugin, texts, *result});
    return !function->isAlsoOwners;
}

void ZRScriptBridge::Post(std::function<void(IZRPlugin* plugin)> task)
{
    Util::Misc::GetMainThreadLoop()->PostTask(
        [view = ComPtr<IQVElement>(&m_view), weakPlugin = m_plugin, task = std::move(task)]
        {
            if (const auto plugin = weakPlugin.Lock(); plugin && !view->IsDestroyed())
                task(plugin);
        });
}

void ZRScriptBridge::OnHostChanged(IZRUser* host)
{
    constexpr char16_t push[] = u"HostChanged";
    if (m_pushes.contains(push) && m_view.IsAtHome())
        m_view.CallPageFunction(
            u"OnJsPushCallback",
            {push, Format(u"{\"uid\":\"%s\"}", host ? Util::Text::FromNumber(host->GetUid()) : u"")});
}
