#pragma once

#include "Platform/Com/Types.h"

#include <concepts>
#include <initializer_list>
#include <span>
#include <type_traits>

// An argument for a format text. Each argument knows its own width, and the conversion in the text only says
// how to print it: so a text that names the wrong width does not garble the arguments after it.
class FormatValue
{
public:
    template <std::integral T>
    FormatValue(T number) : m_kind(Kind::Number),
                            m_number(uint64_t(int64_t(number)))
    {
        if constexpr (std::is_unsigned_v<T>)
            m_number = number;
        else
            m_isNegative = number < 0;
    }
    template <class T>
    requires std::is_enum_v<T> FormatValue(T number) : FormatValue(std::underlying_type_t<T>(number)) {}
    FormatValue(std::u16string_view text) : m_kind(Kind::Wide), m_wide(text) {}
    FormatValue(const std::u16string& text) : FormatValue(std::u16string_view(text)) {}
    FormatValue(const char16_t* text) : FormatValue(text ? std::u16string_view(text) : u"(null)") {}
    FormatValue(std::string_view text) : m_kind(Kind::Narrow), m_narrow(text) {}
    FormatValue(const std::string& text) : FormatValue(std::string_view(text)) {}
    FormatValue(const char* text) : FormatValue(text ? std::string_view(text) : "(null)") {}
    FormatValue(const void* pointer) : m_kind(Kind::Number), m_number(uint64_t(pointer)) {}

    uint64_t Number() const { return m_kind == Kind::Number ? m_number : 0; }
    std::u16string Wide() const;

private:
    enum class Kind
    {
        Number,
        Wide,
        Narrow
    };

    Kind m_kind;
    uint64_t m_number = 0;
    bool m_isNegative = false;
    std::u16string_view m_wide;
    std::string_view m_narrow;
};

// Fills a format text by the Windows rules: %s takes a text, %d %i %u %x %X and their %l forms print 32 bits,
// %lld %llu %llx %I64d %I64u 64 bits, %p a pointer; width, zero fill and precision as usual. A missing value
// prints nothing.
std::u16string FormatText(std::u16string_view format, std::span<const FormatValue> values);

template <class... Values>
std::u16string Format(std::u16string_view format, const Values&... values)
{
    const FormatValue list[] = {FormatValue(values)..., FormatValue(0)};
    return FormatText(format, std::span(list, sizeof...(Values)));
}

struct NamedValue
{
    std::u16string_view name;
    FormatValue value;
};

// Fills every {name} in a text with the value of that name. A name without a value stays as it is written.
//
//     FormatNamed(KZLoadString(u"TooOftenMsg", u"platform"), {{u"LASTTIME", seconds}})
std::u16string FormatNamed(std::u16string_view format, std::initializer_list<NamedValue> values);
