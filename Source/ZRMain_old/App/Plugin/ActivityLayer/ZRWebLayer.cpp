#include "ZRMain_old/App/Plugin/ActivityLayer/ZRWebLayer.h"

#include "Platform/Core/StringTable.h"
#include "ZRMain_old/App/ZRAppUtil.h"

void ZRWebLayer::CreateContent(IZRPlugin* plugin, IQVFrame* frame)
{
    m_plugin = plugin;
    m_page.Create(frame, {.functions = {{u"Close", [this] { m_page.Close(); }},
                                        {u"closeLayer", [this] { m_page.Close(); }},
                                        {u"Show", [this] { Show(); }},
                                        {u"Hide", [this] { Hide(); }}},
                          .bridgeTo = plugin,
                          .isSeeThrough = true,
                          .close = [this] { CloseLayer(); },
                          // A page that is lost cannot end its show itself.
                          .onLost = [this] { LoseContent(); }});
    m_page.SignIn(KZLoadString(u"URL_QiXi"));
}

bool ZRWebLayer::LoadUrl(std::u16string_view address)
{
    return m_page.LoadAtOnce(ZRAppUtil::AppendUserParams(address, m_plugin.Lock()));
}
