#pragma once

#include "Server/Web.h"

namespace Server::Web
{
// A picture of the program, "platformres:…", as a PNG file: clients accept no vector drawings from the web.
Reply Picture(std::u16string_view path);
} // namespace Server::Web
