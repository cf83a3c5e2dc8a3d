#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityConfig.h"

#include "Platform/Core/Text.h"
#include "Platform/Windows/System.h"
#include "VUdod/Base/Util/Text.h"
#include "ZRMain_old/App/Ctrl/WebView/ZRSignedInPage.h"

#include <json/value.h>

#include <algorithm>

using namespace ZRUtil::Json;
using Util::Convert::WSFromUtf8;
using ZRUtil::Text::CompareVersion;
using ZRUtil::Text::Split;

namespace
{
// --- For whom an entry is meant

// "1.2.3.4", "1.0-1.9" or "1.0-max"
bool Matches(std::u16string_view wanted, std::u16string_view version)
{
    if (wanted.find(u'-') == wanted.npos)
        return wanted == version;
    const auto ends = Split(wanted, u"-");
    return ends.size() == 2 && CompareVersion(version, ends[0]) >= 0 &&
           (ends[1] == u"max" || CompareVersion(ends[1], version) >= 0);
}

bool IsClientVersionMatched(const Value& entry)
{
    const auto list = GetString(entry, "clientVersion");
    if (!list)
        return GetMember(entry, "clientVersion").isNull();
    if (list == "all")
        return true;
    const std::u16string version = GetHostVersion();
    return !version.empty() && std::ranges::any_of(Split(WSFromUtf8(*list), u","), [&](const auto& wanted)
                                                   { return Matches(Util::Text::Trim(wanted), version); });
}

// --- Entries; each reader is false when something is missing that must be there

constexpr int32_t largestSide = ZRSignedInPage::largestSide;

int32_t AsSide(int32_t length) { return std::clamp(length, 0, largestSide); }
int32_t AsMargin(int32_t length) { return std::clamp(length, -largestSide, largestSide); }

bool Need(const Value& entry, const char* key, std::u16string& text)
{
    const auto value = GetString(entry, key);
    text = WSFromUtf8(value.value_or(""));
    return value.has_value();
}

bool Need(const Value& entry, const char* key, int32_t& number)
{
    const auto value = GetInt(entry, key);
    number = value.value_or(0);
    return value.has_value();
}

template <class Info>
bool ReadPage(const Value& entry, Info& info)
{
    const bool isWhole = Need(entry, "id", info.id) && Need(entry, "url", info.url) &&
                         Need(entry, "width", info.width) && Need(entry, "height", info.height);
    info.width = AsSide(info.width);
    info.height = AsSide(info.height);
    return isWhole;
}

bool Read(const Value& entry, ZRActivityWindowInfo& info)
{
    info.modal = GetBool(entry, "modal").value_or(false);
    info.closeWhenSwitchToHall = GetBool(entry, "closeWhenSwitchToHall").value_or(false);
    return ReadPage(entry, info) && Need(entry, "title", info.title);
}

bool Read(const Value& entry, ZREmbedWindowInfo& info)
{
    info.topMargin = AsMargin(GetInt(entry, "topMargin").value_or(0));
    info.bottomMargin = AsMargin(GetInt(entry, "bottomMargin").value_or(0));
    info.order = GetInt(entry, "order").value_or(0);
    info.initHide = GetBool(entry, "initHide").value_or(false);
    return ReadPage(entry, info);
}

bool Read(const Value& entry, ZRActivityLayerInfo& info)
{
    const auto layout = ParseLayout(entry);
    if (!layout)
        return false;
    info.layout = *layout;
    info.layout.width = AsSide(layout->width);
    info.layout.height = AsSide(layout->height);
    info.isFlash = GetString(entry, "layerType") == "flash";
    info.zOrder = GetInt(entry, "zOrder").value_or(0);
    return Need(entry, "id", info.id) && Need(entry, "url", info.url) && Need(entry, "status", info.status) &&
           Need(entry, "queue_type", info.queueType) && Need(entry, "timeout", info.timeout);
}

template <class Info>
void ReadList(const Value& entries, std::vector<Info>& list)
{
    if (!entries.isArray())
        return;
    for (const Value& entry : entries)
        if (Info info; IsClientVersionMatched(entry) && Read(entry, info))
            list.push_back(std::move(info));
}
} // namespace

bool ZRActivityConfig::ParseJson(std::string_view text)
{
    const auto root = Parse(text);
    if (!root)
        return false;
    const Value& lists = GetMember(*root, "v2");
    ReadList(GetMember(lists, "activityWindows"), activityWindows);
    ReadList(GetMember(lists, "embedWindows"), embedWindows);
    ReadList(GetMember(lists, "layers"), layers);
    return lists.isObject();
}
