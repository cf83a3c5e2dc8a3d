#include "Platform/Core/Encode.h"

#include "Platform/Core/Private/QtText.h"
#include "Platform/Core/Text.h"

#include <QCryptographicHash>

namespace Util::Encode
{
std::u16string MD5(std::string_view bytes)
{
    const auto hash = QCryptographicHash::hash(Bytes(bytes), QCryptographicHash::Md5);
    return Convert::WSFromUtf8(hash.toHex().toUpper().toStdString());
}

std::u16string MD5(std::u16string_view text)
{
    return MD5(std::string_view(reinterpret_cast<const char*>(text.data()), text.size() * 2));
}

std::string ToBase64(std::string_view bytes) { return Bytes(bytes).toBase64().toStdString(); }

std::optional<std::string> FromBase64(std::string_view text)
{
    const auto result = QByteArray::fromBase64Encoding(Bytes(text), QByteArray::AbortOnBase64DecodingErrors);
    if (!result)
        return std::nullopt;
    return result.decoded.toStdString();
}

std::string EncodeUrl(std::string_view bytes) { return Bytes(bytes).toPercentEncoding().toStdString(); }

std::u16string EncodeUrl(std::u16string_view text)
{
    return Convert::WSFromUtf8(EncodeUrl(Convert::Utf8FromWS(text)));
}
} // namespace Util::Encode
