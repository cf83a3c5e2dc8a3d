#include "Platform/Core/Data.h"

#include "Platform/Core/Text.h"

std::u16string KZValue::ToText() const
{
    const auto* number = std::get_if<int64_t>(&m_value);
    return number ? Util::Text::FromNumber(*number) : Text();
}
