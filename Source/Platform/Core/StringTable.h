#pragma once

#include "Platform/Com/Types.h"

// A text that people read, or an address that the room opens. All of them are in Resources/Texts.ini, one
// section for each pack; an unknown key gives "", and a line in the log.
std::u16string KZLoadString(std::u16string_view key, std::u16string_view pack = u"platform");

// Replaces a text of the file, as a host does with the addresses in its settings.
void KZSetString(std::u16string_view key, std::u16string_view pack, std::u16string_view text);
// Goes back to the texts of the file.
void KZResetStrings();
