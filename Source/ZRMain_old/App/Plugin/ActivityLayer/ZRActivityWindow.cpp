#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityWindow.h"

#include "Platform/Gui/IQVLabel.h"
#include "ZRMain_old/App/ZRAppUtil.h"

bool ZRActivityWindow::InitWindow(IZRPlugin* plugin, IQVWin* owner, const ZRActivityWindowInfo& info)
{
    if (FAILED(LoadLayout(u"platformxtml_old:ActivityLayer\\ActivityLayer.xml|ActivityWindow", owner)) ||
        !CreatePage({.functions = {{u"DragWindow", [this] { BeginDrag(); }},
                                   {u"Close", [this] { m_page.Close(); }},
                                   {u"Show", [this] { SetHidden(false); }},
                                   {u"Hide", [this] { SetHidden(true); }}},
                     .bridgeTo = plugin}))
        return Destroy(), false;

    // A modal window is at least as large as in its layout, so that the user can reach its close button.
    const SIZE least = info.modal ? GetSize() : SIZE();
    SetSize(std::max(info.width, least.cx), std::max(info.height, least.cy));
    SetCaption(info.title);
    if (const auto title = Find<IQVLabel>(u"title"))
        title->SetText(info.title);
    m_closesWithHall = info.closeWhenSwitchToHall;
    m_page.Load(ZRAppUtil::AppendUserParams(info.url, plugin));
    return true;
}
