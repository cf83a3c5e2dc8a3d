#pragma once

#include "Platform/Graphics/FontSpec.h"

#include <QFont>

// The font of the room, in that size, weight and slant; the face only serves where it lacks a character.
QFont ScreenFont(const FontSpec& spec);
