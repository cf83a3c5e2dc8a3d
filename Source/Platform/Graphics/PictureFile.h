#pragma once

#include "Platform/Graphics/CxImage.h"
#include "Platform/Graphics/Texture.h"

// What a picture file shows, be it a drawing, a still picture or a moving one.
struct PictureFile
{
    struct Frame
    {
        TexturePtr picture;
        int32_t milliseconds; // as the file says
    };

    // Without frames when the file is missing or broken. The content tells the format, not the name.
    static PictureFile Load(std::u16string_view path);
    // Also true for a picture that has no file, because an emoji stands for it.
    static bool Exists(std::u16string_view path);
    // Lets go of the detail that is not seen at so many pixels.
    void Shrink(SIZE pixels);
    // The first frame; empty without one.
    CxImage ToImage() const;

    std::vector<Frame> frames;
    // The content of the file when it is a GIF, as nothing here can write one.
    std::string gif;
};
