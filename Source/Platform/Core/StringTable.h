#pragma once

#include "Platform/Com/Types.h"

// The texts that people read and the addresses that the room opens. They lie in Resources/Texts.ini, one
// section for each pack; an unknown key gives "".
std::u16string KZLoadString(std::u16string_view key, std::u16string_view pack = u"platform");

// Puts a text in the place of the one in the file, as a host does with the addresses in its settings.
void KZSetString(std::u16string_view key, std::u16string_view pack, std::u16string_view text);
// Forgets all that was set.
void KZResetStrings();
