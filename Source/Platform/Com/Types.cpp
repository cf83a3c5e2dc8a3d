#include "Platform/Com/Types.h"

std::string ToText(const GUID& id)
{
    constexpr std::string_view shape = "{xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx}";
    std::string text(shape);
    int digit = 0;
    for (char& c : text)
    {
        if (c != 'x')
            continue;
        const uint64_t half = digit < 16 ? id.high : id.low;
        c = "0123456789ABCDEF"[half >> (60 - digit % 16 * 4) & 15];
        ++digit;
    }
    return text;
}
