#pragma once

#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRPhotoViewer.h"

// Logs what it is asked to show, under the tag "HostPhotoViewer".
class HostPhotoViewer final : public ComClass<IZRPhotoViewer>
{
public:
    void Show(int32_t startIndex, IKZArray* addresses) override;
};
