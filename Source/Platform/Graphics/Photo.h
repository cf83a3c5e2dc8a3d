#pragma once

#include "Platform/Graphics/CxImage.h"

// A file of the user's, to cut a part from: upright, opaque, on white wherever it was transparent, and of a
// few megapixels at most. Empty when it is no sound picture.
CxImage LoadPhoto(std::u16string_view path);
