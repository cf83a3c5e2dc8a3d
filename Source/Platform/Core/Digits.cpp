#include "Platform/Core/Digits.h"

#include "Platform/Core/Private/QtText.h"
#include "Platform/Core/Text.h"

std::u16string Util::Text::GroupDigits(uint64_t number)
{
    std::u16string digits = FromNumber(number);
    for (size_t end = digits.size(); end > 3; end -= 3)
        digits.insert(end - 3, 1, u',');
    return digits;
}

std::u16string Util::Text::ToHex(std::string_view bytes)
{
    return Convert::WSFromUtf8(Bytes(bytes).toHex().toStdString());
}
