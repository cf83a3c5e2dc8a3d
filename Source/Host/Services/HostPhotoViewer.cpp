#include "Host/Services/HostPhotoViewer.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/PlatformCore.h"
#include "VUdod/Include/ZR/Core/IImageViewerWnd.h"

#include <algorithm>

HostPhotoViewer::HostPhotoViewer() = default;

HostPhotoViewer::~HostPhotoViewer()
{
    if (m_window)
        m_window->Destroy();
}

void HostPhotoViewer::Show(int32_t startIndex, IKZArray* addresses)
{
    const int32_t last = int32_t(addresses->Count()) - 1;
    const int32_t index = std::clamp(startIndex, 0, std::max(last, 0));
    Util::Log::Write(Util::Log::Information, u"HostPhotoViewer", u"%s", addresses->Get(index).Text());

    // The viewer is destroyed together with the window over which it was shown.
    if (!m_window || m_window->IsDestroyed())
    {
        m_window = Util::Core::CreateObject<IImageViewerWnd>(IImageViewerWnd::clsid);
        if (!m_window || FAILED(m_window->Create(nullptr)))
            return;
    }
    m_window->ShowImages(index, addresses);
}
