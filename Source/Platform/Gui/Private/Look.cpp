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
using Change = QVLook::Change;

template <class Part, class Value>
Change Assign(Part QVLook::*part, const std::optional<Value>& value)
{
    if (!value)
        return nullptr;
    return [part, value = Part(*value)](QVLook& look) { look.*part = value; };
}

Change ReadBackground(std::u16string_view value)
{
    std::optional<uint32_t> first = 0, last = 0;
    TexturePtr picture;
    if (value.find(u':') != value.npos)
        picture = MakeTexture(Picture::Load(value));
    else if (!value.empty())
    {
        const size_t comma = value.find(u',');
        first = QVValues::Colour(value.substr(0, comma));
        last = comma == value.npos ? first : QVValues::Colour(value.substr(comma + 1));
    }
    if (!first || !last)
        return nullptr;
    return [=](QVLook& look)
    {
        look.background = *first;
        look.backgroundEnd = *last;
        look.picture = picture;
    };
}

Change ReadBorder(std::u16string_view value)
{
    const size_t comma = value.find(u',');
    const auto colour = QVValues::Colour(value.substr(0, comma));
    const auto width = comma == value.npos ? 1 : QVValues::Number(value.substr(comma + 1));
    if (!colour || !width)
        return nullptr;
    return [=](QVLook& look)
    {
        look.border = *colour;
        look.borderWidth = uint8_t(*width);
    };
}

Change ReadFont(std::u16string_view value)
{
    const QVFont* const font = QVFont::Named(value);
    return font ? Assign(&QVLook::font, std::optional(font)) : nullptr;
}

Change ReadPadding(std::u16string_view value)
{
    const auto sides = QVValues::Numbers<4>(value);
    if (!sides)
        return nullptr;
    const auto [left, top, right, bottom] = *sides;
    return Assign(&QVLook::padding, std::optional(RECT{left, top, right, bottom}));
}

constexpr std::pair<std::string_view, Change (*)(std::u16string_view value)> readers[] = {
    {"background", ReadBackground},
    {"border", ReadBorder},
    {"color", [](auto value) { return Assign(&QVLook::color, QVValues::Colour(value)); }},
    {"radius", [](auto value) { return Assign(&QVLook::radius, QVValues::Number(value)); }},
    {"icon",
     [](auto value) { return Assign(&QVLook::icon, std::optional(MakeTexture(Picture::Load(value)))); }},
    {"align", [](auto value) { return Assign(&QVLook::align, std::optional(QVValues::Edges(value))); }},
    {"font", ReadFont},
    {"padding", ReadPadding},
};
} // namespace

Change QVLook::Read(std::string_view attribute, std::u16string_view value)
{
    for (const auto& [name, read] : readers)
        if (name == attribute)
            return read(value);
    return nullptr;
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
