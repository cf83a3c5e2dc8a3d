#include "Platform/Gui/Private/StyleSheet.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Gui/Private/Values.h"
#include "Platform/Gui/StyleColour.h"

namespace
{
constexpr std::pair<std::string_view, QVLooks::State> states[] = {
    {"hovered", QVLooks::Hovered},   {"pressed", QVLooks::Pressed}, {"chosen", QVLooks::Chosen},
    {"disabled", QVLooks::Disabled}, {"focused", QVLooks::Focused},
};

template <class Map>
auto Find(const Map& map, std::u16string_view name)
{
    const auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
}
} // namespace

const QVStyleSheet& QVStyleSheet::Get()
{
    // Reading a style calls this function again, to look up colours, fonts and styles that were read before.
    static QVStyleSheet sheet;
    static bool isRead = false;
    if (!std::exchange(isRead, true))
        sheet.Read();
    return sheet;
}

const QVStyle* QVStyleSheet::FindStyle(std::u16string_view name) const { return Find(m_styles, name); }
const QVFont* QVStyleSheet::FindFont(std::u16string_view name) const
{
    const auto* found = Find(m_fonts, name);
    return found ? *found : nullptr;
}
std::optional<uint32_t> QVStyleSheet::FindColour(std::u16string_view name) const
{
    const auto* found = Find(m_colours, name);
    return found ? std::optional(*found) : std::nullopt;
}

uint32_t Util::QV::StyleColour(std::u16string_view name)
{
    return QVStyleSheet::Get().FindColour(name).value_or(0xFF000000);
}

void QVStyleSheet::Read()
{
    ReadFile(u"platformxtml:Style.xml");
    for (const FS::FileInfo& file : FS::ListFiles(u"platformxtml:Styles/*.xml"))
        ReadFile(file.path);
}

void QVStyleSheet::ReadFile(std::u16string_view file)
{
    m_file = file;
    const auto root = LoadXml(file);
    if (!root)
        return;
    for (const XmlElement& node : root->children)
    {
        const std::u16string name(node.Get("name"));
        if (node.name == "colour")
        {
            if (const auto colour = QVValues::Colour(node.Get("value")))
                m_colours[name] = *colour;
            else
                Complain(node, u"no colour");
        }
        else if (node.name == "font")
            m_fonts[name] = QVFont::Make(node.Get("face"), QVValues::Number(node.Get("size")).value_or(12),
                                         node.Get("bold") == u"1");
        else if (node.name == "style")
            ReadStyle(node);
        else
            Complain(node, u"unknown tag");
    }
}

void QVStyleSheet::ReadStyle(const XmlElement& node)
{
    QVStyle style;
    if (const QVStyle* base = FindStyle(node.Get("base")))
        style = *base;
    else if (!node.Get("base").empty())
        Complain(node, u"its base does not come before it");
    auto looks = std::make_shared<QVLooks>(style.looks ? *style.looks : *QVLooks::Plain());

    for (const auto& [name, value] : node.attributes)
        if (const auto change = QVLook::Read(name, value))
            looks->Alter(change);
        else if (name != "name" && name != "base")
            style.attributes.push_back({name, value});

    for (const auto& [tag, state] : states)
        for (const XmlElement& child : node.children)
        {
            if (child.name != tag)
                continue;
            for (const auto& [name, value] : child.attributes)
                if (const auto change = QVLook::Read(name, value))
                    looks->AlterIn(state, change);
                else
                    Complain(child, u"unknown attribute or value");
        }

    style.looks = std::move(looks);
    if (!m_styles.emplace(node.Get("name"), std::move(style)).second)
        Complain(node, u"there is a style of that name already");
}

void QVStyleSheet::Complain(const XmlElement& node, std::u16string_view what) const
{
    Util::Log::Write(Util::Log::Failure, u"QVStyle", u"%s, line %d: %s", m_file, node.line, what);
}
