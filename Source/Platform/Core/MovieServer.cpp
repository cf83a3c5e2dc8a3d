#include "Platform/Core/MovieServer.h"

#include "Platform/Core/StringTable.h"

bool IsOnMovieServer(std::u16string_view address)
{
    const std::u16string server = KZLoadString(u"URL_Movies");
    // Without the slash, a longer host name or "…@elsewhere" would pass.
    return !server.empty() && address.starts_with(server.ends_with(u'/') ? server : server + u'/');
}
