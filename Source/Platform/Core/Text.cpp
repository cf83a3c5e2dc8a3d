#include "Platform/Core/Text.h"

#include "Platform/Core/Private/QtText.h"

#include <QString>

#include <charconv>
#include <iconv.h>

namespace
{
// Converts with the system's tables; what does not fit becomes '?'.
std::string Recode(const char* to, const char* from, std::string_view bytes, size_t unit)
{
    const iconv_t converter = iconv_open(to, from);
    std::string out;
    if (converter == iconv_t(-1))
        return out;
    char* next = const_cast<char*>(bytes.data());
    size_t left = bytes.size();
    while (left > 0)
    {
        char buffer[1024];
        char* end = buffer;
        size_t room = sizeof buffer;
        const size_t result = iconv(converter, &next, &left, &end, &room);
        out.append(buffer, end);
        if (result == size_t(-1) && errno != E2BIG)
        {
            out += unit == 1 ? std::string("?\0", 2) : std::string("?");
            const size_t skipped = std::min(left, unit);
            next += skipped;
            left -= skipped;
        }
    }
    iconv_close(converter);
    return out;
}
} // namespace

namespace Util::Convert
{
std::u16string WSFromUtf8(std::string_view bytes)
{
    return QString::fromUtf8(bytes.data(), qsizetype(bytes.size())).toStdU16String();
}

std::string Utf8FromWS(std::u16string_view text) { return View(text).toUtf8().toStdString(); }

std::u16string WSFromGbk(std::string_view bytes)
{
    const std::string wide = Recode("UTF-16LE", "GBK", bytes, 1);
    std::u16string text(wide.size() / 2, u'\0');
    std::copy_n(wide.data(), text.size() * 2, reinterpret_cast<char*>(text.data()));
    return text;
}

std::string GbkFromWS(std::u16string_view text, size_t maxBytes)
{
    std::string bytes =
        Recode("GBK", "UTF-16LE", {reinterpret_cast<const char*>(text.data()), text.size() * 2}, 2);
    if (bytes.size() <= maxBytes)
        return bytes;
    size_t whole = 0;
    for (size_t next = 0; next <= maxBytes; next += uint8_t(bytes[next]) < 0x80 ? 1 : 2)
        whole = next;
    bytes.resize(whole);
    return bytes;
}
} // namespace Util::Convert

namespace Util::Text
{
template <std::integral T>
std::optional<T> ToNumber(std::u16string_view text)
{
    std::string digits;
    for (const char16_t c : text)
        digits += c < 0x80 ? char(c) : '?';
    const char* first = digits.data();
    const char* last = first + digits.size();
    if (first != last && *first == '+' && last - first > 1 && first[1] != '-')
        ++first;
    T number{};
    const auto [end, error] = std::from_chars(first, last, number);
    if (error != std::errc() || end != last || first == last)
        return std::nullopt;
    return number;
}
template std::optional<int32_t> ToNumber(std::u16string_view);
template std::optional<uint32_t> ToNumber(std::u16string_view);
template std::optional<int64_t> ToNumber(std::u16string_view);
template std::optional<uint64_t> ToNumber(std::u16string_view);

uint64_t LeadingNumber(std::u16string_view text)
{
    uint64_t number = 0;
    for (const char16_t c : TrimLeft(text))
    {
        if (c < u'0' || c > u'9')
            break;
        number = number * 10 + (c - u'0');
    }
    return number;
}

bool IsSpace(char16_t c) { return QChar(c).isSpace(); }

std::u16string_view TrimLeft(std::u16string_view text)
{
    while (!text.empty() && IsSpace(text.front()))
        text.remove_prefix(1);
    return text;
}

std::u16string_view TrimRight(std::u16string_view text)
{
    while (!text.empty() && IsSpace(text.back()))
        text.remove_suffix(1);
    return text;
}

std::u16string_view Trim(std::u16string_view text) { return TrimLeft(TrimRight(text)); }

std::u16string ToUpper(std::u16string_view text) { return View(text).toString().toUpper().toStdU16String(); }
std::u16string ToLower(std::u16string_view text) { return View(text).toString().toLower().toStdU16String(); }

bool EqualsNoCase(std::u16string_view a, std::u16string_view b)
{
    return View(a).compare(View(b), Qt::CaseInsensitive) == 0;
}

std::u16string ReplaceAll(std::u16string_view text, std::u16string_view what, std::u16string_view with)
{
    std::u16string out;
    while (!what.empty())
    {
        const size_t found = text.find(what);
        if (found == std::u16string_view::npos)
            break;
        out.append(text.substr(0, found)).append(with);
        text.remove_prefix(found + what.size());
    }
    return out.append(text);
}
} // namespace Util::Text
