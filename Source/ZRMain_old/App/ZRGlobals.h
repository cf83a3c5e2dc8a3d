#pragma once

#include <cstdint>
#include <string_view>

// The numbers of the clipboard formats for rich text, registered while the module loads.
namespace ZRClipboardFormat
{
extern const uint32_t RichEditSource;
extern const uint32_t UnicodeRichEdit; // the messenger writes and reads it too
extern const uint32_t ZRRichEdit;
extern const uint32_t Html;
extern const uint32_t RichEdit;
} // namespace ZRClipboardFormat

// Values that several features share.
namespace ZRGlobals
{
// The id of the activity layer that is the recharge activity.
inline constexpr std::u16string_view chargeActivityId = u"chargeV2";

// 4 units in pixels. A function and not a constant, because there may be no screen yet while the module
// loads. The first call fixes the value.
int32_t RichEditDistance();
} // namespace ZRGlobals
