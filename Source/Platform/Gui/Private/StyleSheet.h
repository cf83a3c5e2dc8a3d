#pragma once

#include "Platform/Core/Xml.h"
#include "Platform/Gui/Private/Look.h"

#include <map>

// A named set of looks. Attributes that are no looks go to the element as if its layout had them.
struct QVStyle
{
    std::shared_ptr<const QVLooks> looks;
    decltype(XmlElement::attributes) attributes;
};

// Colours, fonts and named styles: those of the whole room in Resources/Layouts/Style.xml, then those of the
// features in Resources/Layouts/Styles.
class QVStyleSheet
{
public:
    static const QVStyleSheet& Get();
    // Complains in the log of what it does not understand.
    void Read();

    const QVStyle* FindStyle(std::u16string_view name) const;
    const QVFont* FindFont(std::u16string_view name) const;
    std::optional<uint32_t> FindColour(std::u16string_view name) const;

private:
    void ReadFile(std::u16string_view file);
    void ReadStyle(const XmlElement& node);
    void Complain(const XmlElement& node, std::u16string_view what) const;

    std::u16string m_file; // the one that is being read
    std::map<std::u16string, uint32_t, std::less<>> m_colours;
    std::map<std::u16string, const QVFont*, std::less<>> m_fonts;
    std::map<std::u16string, QVStyle, std::less<>> m_styles;
};
