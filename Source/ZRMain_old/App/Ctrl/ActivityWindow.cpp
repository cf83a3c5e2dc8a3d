#include "ZRMain_old/App/Ctrl/ActivityWindow.h"

#include "Platform/Core/Text.h"
#include "ZRMain_old/App/Include/IZRActivityLayerPlugin.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <json/json.h>

void ZRUtil::OpenActivityWindow(IZRPlugin* plugin, const ZRActivityPage& page)
{
    const auto layers = ZRAppUtil::GetPlugin<IZRActivityLayerPlugin>(plugin, ZRPluginKey::ActivityLayer);
    if (!layers)
        return;
    ::Json::Value document;
    ::Json::Value& window = document["v2"]["activityWindows"][0];
    window["id"] = page.id;
    window["title"] = Util::Convert::Utf8FromWS(page.title);
    window["url"] = Util::Convert::Utf8FromWS(page.url);
    window["width"] = page.width;
    window["height"] = page.height;
    window["modal"] = false;
    layers->ShowWindows(Util::Convert::WSFromUtf8(document.toStyledString()));
}
