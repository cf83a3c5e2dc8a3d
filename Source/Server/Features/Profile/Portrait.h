#pragma once

#include <QImage>

#include <string_view>

// Drawn pictures for invented people. The same key always gives the same picture.
namespace Server
{
// A face: keys that begin with "w" give women, all others men.
QImage DrawPortrait(std::string_view key, int size);
// A view with hills and a sky, as people put into their albums.
QImage DrawPhoto(std::string_view key, int size);
// A medal; "2-3" is the third level of the second kind.
QImage DrawBadge(std::string_view key, int size);
} // namespace Server
