#include "ZRMain_old/App/Plugin/ActivityLayer/ZREmbedWindowCtrl.h"

#include "ZRMain_old/App/ZRAppUtil.h"

bool ZREmbedWindowCtrl::Init(IZRPlugin* plugin, IQVElement* stack, const ZREmbedWindowInfo& info)
{
    if (FAILED(LoadLayout(u"platformxtml_old:ActivityLayer\\ActivityLayer.xml|EmbedWindowCtrl", stack)) ||
        !m_page.Create(Find(u"PageFrame"), {.functions = {{u"Close", [this] { m_page.Close(); }},
                                                          {u"Hide", [this] { SetHidden(true); }},
                                                          {u"Show", [this] { SetHidden(false); }}},
                                            .bridgeTo = plugin,
                                            .isSeeThrough = true,
                                            .close = [this] { Close(); },
                                            // A page that is lost would take up space in the panel for good.
                                            .onLost = [this] { m_page.Close(); }}))
        return Destroy(), false;
    SetSize(info.width, info.height);
    SetMargins(0, info.topMargin, 0, info.bottomMargin);
    m_page.Load(ZRAppUtil::AppendUserParams(info.url, plugin));
    return true;
}
