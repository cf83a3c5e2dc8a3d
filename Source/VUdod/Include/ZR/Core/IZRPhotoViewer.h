#pragma once

#include "Platform/Core/Data.h"

// Shows photos in a window of their own.
struct IZRPhotoViewer : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{BECC7690-479C-4D56-86C5-8A91A078B49D}"_guid;

    // The addresses of the pictures, as texts. The index may lie outside of them.
    virtual void Show(int32_t startIndex, IKZArray* addresses) = 0;
};
