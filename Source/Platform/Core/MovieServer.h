#pragma once

#include <string_view>

// Other people decide which movies are played here, by their wings, gifts and pushes. So a movie is only
// fetched when it lies on the configured server, below the address "URL_Movies": ask this function first.
bool IsOnMovieServer(std::u16string_view address);
