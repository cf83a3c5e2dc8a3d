#include "Platform/Core/Data.h"

#include "Platform/Core/Text.h"

std::u16string KZValue::ToText() const
{
    const bool isNumber = IsFlag() || std::holds_alternative<int64_t>(m_value);
    return isNumber ? Util::Text::FromNumber(Number<int64_t>()) : Text();
}
