#pragma once

#include <string>

// A new unique id: "{6B29FC40-CA47-4067-B31D-00DD010662DA}".
std::u16string NewGuidText();
