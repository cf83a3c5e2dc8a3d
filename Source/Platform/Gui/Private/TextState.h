#pragma once

#include "Platform/Graphics/Texture.h"
#include "Platform/Gui/Private/TextBlock.h"

// What a control with a text shows: the text, and for buttons a picture in front of it.
struct QVTextState
{
    QVTextBlock block;
    int32_t widest = 0;
    TexturePtr picture;
    POINT offset;
};
