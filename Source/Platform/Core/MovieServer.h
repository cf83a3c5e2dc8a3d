#pragma once

#include <string_view>

// Which movie is played, other people decide: for wings, gifts, pushes and layers alike it comes from the
// configured server, below the text "URL_Movies", or not at all. Ask before a movie is fetched.
bool IsOnMovieServer(std::u16string_view address);
