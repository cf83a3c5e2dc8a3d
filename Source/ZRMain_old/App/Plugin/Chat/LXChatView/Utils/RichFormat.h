#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The XML in which text and faces lie on the clipboard. The view and the edit write it, the edit reads it.
namespace RichFormat
{
inline constexpr std::string_view polluxRoot = "PolluxRichEditFormat";
inline constexpr std::string_view zrRoot = "ZRRichEditFormat";

enum ElementType
{
    Text = 0,
    Picture = 1,
    Face = 2,
    OwnPicture = 3
};

// Nothing for an empty text.
std::u16string TextElement(std::u16string_view text);
std::u16string FaceElement(int32_t number);
std::u16string Document(std::string_view root, std::u16string_view elements);
} // namespace RichFormat

// The document as UTF-8 in the messenger's format, then the text; what is empty is left out.
bool SetClipboardRich(std::u16string_view plainText, std::u16string_view richXml);
