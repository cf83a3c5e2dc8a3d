#pragma once

#include "Platform/Core/Geometry.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Json
{
class Value;
}

// Where a movie or a page lies over the room.
struct ZRLayoutInfo
{
    // The alignments share one numbering for both axes.
    enum Align : int32_t
    {
        Left = 0,
        Right = 1,
        Middle = 2,
        Top = 4,
        Bottom = 5
    };

    int32_t layoutType = 0; // 0 absolute, 1 adaptive
    int32_t horzAlign = Left;
    int32_t vertAlign = Top;
    int32_t width = 0;
    int32_t height = 0;
    int32_t offsetX = 0;
    int32_t offsetY = 0;
    std::u16string nativeWidgetName;

    // Where the upper left corner of something of this size belongs. The alignments refer to the edges of the
    // anchor; an absolute layout counts from the middle of the anchor.
    POINT PlaceAt(const RECT& anchor, SIZE size) const;
};

// JSON comes from servers, pages and files: every reader takes a value of any shape, and gives nothing where
// a member is missing or of another type.
namespace ZRUtil::Json
{
using Value = ::Json::Value;

// Comments are allowed. Text that is no JSON, or nested deeper than a hundred levels, gives nothing.
std::optional<Value> Parse(std::string_view text);

// A member of any type; a null value if it is missing.
const Value& GetMember(const Value& object, const char* name);
std::optional<bool> GetBool(const Value& object, const char* name);
// These take integers and booleans, but no number with a decimal point, not even 1.0.
std::optional<int32_t> GetInt(const Value& object, const char* name);
std::optional<uint32_t> GetUInt(const Value& object, const char* name);
std::optional<std::string> GetString(const Value& object, const char* name);

std::optional<ZRLayoutInfo> ParseLayout(const Value& object);

// "name=value&…", sorted by name. Only texts and booleans have a value; it is empty for other members.
std::u16string ToQueryString(const Value& object);

// The seconds that a wing lives, from the JSON of a property.
std::optional<int32_t> ParseSurvivalTime(std::string_view text);
} // namespace ZRUtil::Json
