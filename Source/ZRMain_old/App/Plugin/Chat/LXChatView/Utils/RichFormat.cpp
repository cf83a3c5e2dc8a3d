#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/RichFormat.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/Text.h"
#include "Platform/Windows/Clipboard.h"
#include "ZRMain_old/App/ZRGlobals.h"

#include <algorithm>

namespace
{
bool IsForbiddenInXml(char16_t c)
{
    return (c < u' ' && c != u'\t' && c != u'\r' && c != u'\n') || c >= 0xFFFE;
}
} // namespace

std::u16string RichFormat::TextElement(std::u16string_view text)
{
    if (text.empty())
        return {};
    std::u16string content = Util::Text::ReplaceAll(text, u"]]>", u"]]]]><![CDATA[>");
    std::ranges::replace_if(content, IsForbiddenInXml, u' ');
    return Format(uR"(<EditElement type="%d"><![CDATA[%s]]></EditElement>)", Text, content);
}

std::u16string RichFormat::FaceElement(int32_t number)
{
    return Format(uR"(<EditElement type="%d" sysfaceindex="%d" filepath="" shortcut=""></EditElement>)", Face,
                  number);
}

std::u16string RichFormat::Document(std::string_view root, std::u16string_view elements)
{
    return Format(uR"(<%s><Info version="1001"></Info>%s</%s>)", root, elements, root);
}

bool SetClipboardRich(std::u16string_view plainText, std::u16string_view richXml)
{
    ClipboardData data;
    if (!richXml.empty())
        data.SetData(ZRClipboardFormat::UnicodeRichEdit, Util::Convert::Utf8FromWS(richXml) + '\0');
    if (!plainText.empty())
        data.SetData(CF_UNICODETEXT, std::u16string(plainText));
    return SetClipboardData(data);
}
