#include "VUdod/Base/Util/Json.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/Text.h"

#include <json/json.h>

#include <algorithm>
#include <limits>
#include <memory>
#include <span>
#include <utility>

namespace
{
// The position along one axis.
int32_t Place(int32_t align, int64_t start, int64_t end, int32_t length, int32_t offset)
{
    int64_t place = start + offset;
    if (align == ZRLayoutInfo::Middle)
        place += (end - start - length) / 2;
    else if (align == ZRLayoutInfo::Right || align == ZRLayoutInfo::Bottom)
        place = end - offset - length;
    // Offsets may be any number. What lies further out than this is out of sight all the same.
    constexpr int64_t farthest = 10'000;
    return int32_t(std::clamp(place, -farthest, farthest));
}
} // namespace

POINT ZRLayoutInfo::PlaceAt(const RECT& anchor, SIZE size) const
{
    const bool isAbsolute = layoutType == 0;
    return {Place(isAbsolute ? Middle : horzAlign, anchor.left, anchor.right, size.cx, offsetX),
            Place(isAbsolute ? Middle : vertAlign, anchor.top, anchor.bottom, size.cy, offsetY)};
}

namespace ZRUtil::Json
{
const Value& GetMember(const Value& object, const char* name)
{
    return object.isObject() ? object[name] : Value::nullSingleton();
}

namespace
{
template <class Number>
std::optional<Number> GetInteger(const Value& object, const char* name)
{
    const Value& member = GetMember(object, name);
    switch (member.type())
    {
    case ::Json::booleanValue: return Number(member.asBool());
    case ::Json::intValue:
        if (member.isInt64() && std::in_range<Number>(member.asInt64()))
            return Number(member.asInt64());
        break;
    case ::Json::uintValue:
        if (std::in_range<Number>(member.asUInt64()))
            return Number(member.asUInt64());
        break;
    default: break;
    }
    return std::nullopt;
}

struct Word
{
    std::string_view text;
    int32_t code;
};
constexpr Word layoutTypes[] = {{"absolute", 0}, {"adaptive", 1}};
constexpr Word horzAligns[] = {{"leftAlign", ZRLayoutInfo::Left},
                               {"rightAlign", ZRLayoutInfo::Right},
                               {"middleAlign", ZRLayoutInfo::Middle}};
constexpr Word vertAligns[] = {{"topAlign", ZRLayoutInfo::Top},
                               {"bottomAlign", ZRLayoutInfo::Bottom},
                               {"middleAlign", ZRLayoutInfo::Middle}};

bool ReadWord(const Value& object, const char* name, std::span<const Word> words, int32_t& code)
{
    const auto text = GetString(object, name);
    for (const Word& word : words)
        if (text == word.text)
        {
            code = word.code;
            return true;
        }
    return false;
}

bool ReadInt(const Value& object, const char* name, int32_t& number)
{
    const auto read = GetInt(object, name);
    number = read.value_or(number);
    return read.has_value();
}
} // namespace

std::optional<Value> Parse(std::string_view text)
{
    ::Json::CharReaderBuilder settings;
    settings["stackLimit"] = 100;
    const std::unique_ptr<::Json::CharReader> reader(settings.newCharReader());
    try
    {
        Value value;
        if (reader->parse(text.data(), text.data() + text.size(), &value, nullptr))
            return value;
    }
    catch (const ::Json::Exception&)
    {
        // The library throws on deep nesting.
    }
    return std::nullopt;
}

std::optional<bool> GetBool(const Value& object, const char* name)
{
    const Value& member = GetMember(object, name);
    return member.isBool() ? std::optional(member.asBool()) : std::nullopt;
}

std::optional<int32_t> GetInt(const Value& object, const char* name)
{
    return GetInteger<int32_t>(object, name);
}
std::optional<uint32_t> GetUInt(const Value& object, const char* name)
{
    return GetInteger<uint32_t>(object, name);
}

std::optional<std::string> GetString(const Value& object, const char* name)
{
    const Value& member = GetMember(object, name);
    return member.isString() ? std::optional(member.asString()) : std::nullopt;
}

std::optional<ZRLayoutInfo> ParseLayout(const Value& object)
{
    ZRLayoutInfo info;
    if (!ReadWord(object, "layoutType", layoutTypes, info.layoutType) ||
        !ReadInt(object, "width", info.width) || !ReadInt(object, "height", info.height) ||
        !ReadInt(object, "offsetx", info.offsetX) || !ReadInt(object, "offsety", info.offsetY))
        return std::nullopt;
    const bool isAdaptive = info.layoutType != 0;
    if (isAdaptive && (!ReadWord(object, "horzAlign", horzAligns, info.horzAlign) ||
                       !ReadWord(object, "vertAlign", vertAligns, info.vertAlign)))
        return std::nullopt;
    info.nativeWidgetName = Util::Convert::WSFromUtf8(GetString(object, "nativeWidgetName").value_or(""));
    return info;
}

std::u16string ToQueryString(const Value& object)
{
    if (!object.isObject())
        return {};
    std::string query;
    for (const std::string& name : object.getMemberNames())
    {
        const Value& value = object[name];
        const std::string text = value.isString() || value.isBool() ? value.asString() : std::string();
        query += (query.empty() ? "" : "&") + name + "=" + Util::Encode::EncodeUrl(text);
    }
    return Util::Convert::WSFromUtf8(query);
}

std::optional<int32_t> ParseSurvivalTime(std::string_view text)
{
    const auto root = Parse(text);
    return root ? GetInt(*root, "survival_time") : std::nullopt;
}
} // namespace ZRUtil::Json
