#pragma once

#include "Platform/Com/Types.h"

namespace Util::Encode
{
// The hash in upper-case hexadecimal digits. Of a wide text, the UTF-16 bytes are hashed.
std::u16string MD5(std::string_view bytes);
std::u16string MD5(std::u16string_view text);

std::string ToBase64(std::string_view bytes);
// Nothing when the text is no Base64.
std::optional<std::string> FromBase64(std::string_view text);

// For a value within an address: all but letters, digits, "-", ".", "_" and "~" becomes %XX, byte by byte of
// its UTF-8.
std::string EncodeUrl(std::string_view bytes);
std::u16string EncodeUrl(std::u16string_view text);
} // namespace Util::Encode
