#pragma once

#include "VUdod/Include/ZR/Core/IZRPhotoViewer.h"

struct IImageViewerWnd;

// Shows photos in the module's viewer, one window for all. The address that it begins with is logged under
// the tag "HostPhotoViewer".
class HostPhotoViewer final : public ComClass<IZRPhotoViewer>
{
public:
    HostPhotoViewer();
    ~HostPhotoViewer() override;

    void Show(int32_t startIndex, IKZArray* addresses) override;

private:
    ComPtr<IImageViewerWnd> m_window;
};
