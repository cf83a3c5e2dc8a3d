#include "Platform/Gui/Private/Look.h"

#include "Platform/Graphics/Private/ScreenFont.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/Private/Node.h"
#include "Platform/Gui/Private/StyleSheet.h"
#include "Platform/Gui/Private/Values.h"

#include <map>

const QVFont* QVFont::Named(std::u16string_view name)
{
    if (const QVFont* font = QVStyleSheet::Get().FindFont(name))
        return font;
    const size_t comma = name.find(u',');
    const auto size = comma == name.npos ? std::nullopt : QVValues::Number(name.substr(comma + 1));
    return size ? Make(name.substr(0, comma), *size) : nullptr;
}

const QVFont* QVFont::Make(std::u16string_view face, int32_t size, bool bold)
{
    static std::map<std::tuple<std::u16string, int32_t, bool>, QVFont> fonts;
    constexpr int32_t largest = 200;
    size = std::clamp(size, 1, largest);
    const auto [font, isNew] = fonts.try_emplace({std::u16string(face), size, bold});
    if (isNew)
    {
        font->second.face = face;
        font->second.size = size;
        font->second.bold = bold;
    }
    return &font->second;
}

const QFont& QVFont::OnScreen() const
{
    const int pixels = std::max(1, qRound(size * ScreenDpi().cy / 96.0));
    if (m_onScreen.pixelSize() != pixels)
        m_onScreen = ScreenFont({.face = face, .pixels = pixels, .isBold = bold});
    return m_onScreen;
}

const QFont& QVLook::Font() const
{
    static const QVFont* const plain = QVFont::Make({}, 12);
    return (font ? font : plain)->OnScreen();
}

const std::shared_ptr<const QVLooks>& QVLooks::Plain()
{
    static const auto plain = std::make_shared<const QVLooks>();
    return plain;
}

namespace
{
bool SetBackground(QVLook& look, std::u16string_view value)
{
    look.picture = nullptr;
    look.background = look.backgroundEnd = 0;
    if (value.empty())
        return true;
    if (value.find(u':') != value.npos)
        return look.picture = MakeTexture(Picture::Load(value)), true;
    const size_t comma = value.find(u',');
    const auto first = QVValues::Colour(value.substr(0, comma));
    const auto last = comma == value.npos ? first : QVValues::Colour(value.substr(comma + 1));
    if (!first || !last)
        return false;
    look.background = *first;
    look.backgroundEnd = *last;
    return true;
}

bool SetBorder(QVLook& look, std::u16string_view value)
{
    const size_t comma = value.find(u',');
    const auto colour = QVValues::Colour(value.substr(0, comma));
    const auto width = comma == value.npos ? 1 : QVValues::Number(value.substr(comma + 1));
    if (!colour || !width)
        return false;
    look.border = *colour;
    look.borderWidth = uint8_t(*width);
    return true;
}

template <class Part, class Value>
bool Assign(Part& part, const std::optional<Value>& value)
{
    if (value)
        part = Part(*value);
    return value.has_value();
}

using Setter = bool (*)(QVLook& look, std::u16string_view value);
constexpr std::pair<std::string_view, Setter> setters[] = {
    {"background", SetBackground},
    {"border", SetBorder},
    {"color", [](QVLook& look, auto value) { return Assign(look.color, QVValues::Colour(value)); }},
    {"radius", [](QVLook& look, auto value) { return Assign(look.radius, QVValues::Number(value)); }},
    {"icon", [](QVLook& look, auto value) { return look.icon = MakeTexture(Picture::Load(value)), true; }},
    {"align", [](QVLook& look, auto value) { return look.align = QVValues::Edges(value), true; }},
    {"font", [](QVLook& look, auto value) { return (look.font = QVFont::Named(value)) != nullptr; }},
    {"padding",
     [](QVLook& look, auto value)
     {
         const auto sides = QVValues::Numbers<4>(value);
         if (sides)
             look.padding = {(*sides)[0], (*sides)[1], (*sides)[2], (*sides)[3]};
         return sides.has_value();
     }},
};
} // namespace

bool QVLook::Set(std::string_view attribute, std::u16string_view value)
{
    for (const auto& [name, set] : setters)
        if (name == attribute)
            return set(*this, value);
    return false;
}

uint8_t QVValues::Edges(std::u16string_view text)
{
    constexpr std::pair<std::u16string_view, QVNode::Edge> names[] = {{u"LEFT", QVNode::Left},
                                                                      {u"TOP", QVNode::Top},
                                                                      {u"RIGHT", QVNode::Right},
                                                                      {u"BOTTOM", QVNode::Bottom}};
    uint8_t edges = 0;
    for (const auto& [name, edge] : names)
        if (text.find(name) != text.npos)
            edges |= edge;
    return edges;
}

std::optional<uint32_t> QVValues::Colour(std::u16string_view text)
{
    if (!text.starts_with(u'#'))
        return QVStyleSheet::Get().FindColour(text);
    uint32_t colour = 0;
    for (const char16_t c : text.substr(1))
    {
        const int digit = c >= u'0' && c <= u'9'   ? c - u'0'
                          : c >= u'A' && c <= u'F' ? c - u'A' + 10
                          : c >= u'a' && c <= u'f' ? c - u'a' + 10
                                                   : -1;
        if (digit < 0)
            return std::nullopt;
        colour = colour << 4 | uint32_t(digit);
    }
    return text.size() == 7   ? std::optional(colour | 0xFF000000)
           : text.size() == 9 ? std::optional(colour)
                              : std::nullopt;
}
