#pragma once

#include "Server/Web.h"

namespace Server
{
// The pictures of people and badges. A picture that nobody has uploaded is drawn.
class Gallery
{
public:
    // Keeps the picture of a PNG or JPEG file and returns its key; "" for any other file, or when there are
    // too many.
    std::string Add(const std::string& file);

    // Draws the picture for the address "key/size".
    using Draw = QImage (*)(std::string_view key, int size);
    Web::Reply Show(std::string_view keyAndSize, Draw draw) const;

private:
    std::map<std::string, std::string, std::less<>> m_uploads; // PNG files
};
} // namespace Server
