#include "ZRMain_old/App/Plugin/MigrateToFlick/PopupWebWindow.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Json.h"

#include <json/value.h>

namespace ZRMigrateToFlick
{
void PopupWebWindow::Build(IQVWin* room, std::u16string_view node, std::u16string_view address)
{
    if (FAILED(LoadLayout(Format(u"platformxtml:MigrateToFlick.xml|%s", node), room)))
        return;
    SetSize(GetSize().cx, GetSize().cy); // smaller on a small screen
    SetCaption(KZLoadString(u"LiveAppName"));
    CreatePage({.functions = {{u"CloseWindow", [this] { m_page.Close(); }},
                              {u"DragWindow", [this] { BeginDrag(); }},
                              {u"PutSize", [this](std::u16string_view json) { PutSize(json); }},
                              {u"CoverMainWnd", [this] { CoverMainWnd(); }}},
                .uinPrefix = u""});
    m_page.Load(address);
}

void PopupWebWindow::PutSize(std::u16string_view json)
{
    const auto size = ZRUtil::Json::Parse(Util::Convert::Utf8FromWS(json));
    if (!size || !(size->isObject() || size->isNull()))
        return Util::Log::Write(Util::Log::Failure, u"ZRMigrateToFlick", u"PutSize: failed to parse json!");
    const auto side = [&](const char* name)
    { return std::clamp(ZRUtil::Json::GetInt(*size, name).value_or(0), 0, ZRSignedInPage::largestSide); };
    const int32_t width = side("width");
    const int32_t height = side("height");
    Util::Log::Write(Util::Log::Information, u"ZRMigrateToFlick", u"PutSize: (%d, %d)", width, height);
    // The window keeps its middle, wherever the user has moved it.
    const RECT before = GetScreenRect();
    SetSize(width, height);
    const RECT now = GetScreenRect();
    MoveInsideScreen({before.left + (before.Width() - now.Width()) / 2,
                      before.top + (before.Height() - now.Height()) / 2});
}

void PopupWebWindow::CoverMainWnd()
{
    const auto room = GetOwner();
    if (!room)
        return;
    const RECT place = room->GetScreenRect();
    // The window's own SetSize would limit this to the screen's size, which the room may exceed.
    IQVElement::SetSize(room->GetSize().cx, room->GetSize().cy);
    MoveToScreen(place.left, place.top);
}
} // namespace ZRMigrateToFlick
