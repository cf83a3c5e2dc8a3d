#pragma once

#include "Server/Web.h"

namespace Server::Web
{
// One of the program's own pictures, "platformres:…", as a PNG file: clients take no drawings from the web.
Reply Picture(std::u16string_view path);
} // namespace Server::Web
