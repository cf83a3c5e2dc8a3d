#include "Host/Services/HostPhotoViewer.h"

#include "Platform/Core/Log.h"

void HostPhotoViewer::Show(int32_t startIndex, IKZArray* addresses)
{
    const int32_t last = int32_t(addresses->Count()) - 1;
    const int32_t index = std::clamp(startIndex, 0, std::max(last, 0));
    Util::Log::Write(Util::Log::Information, u"HostPhotoViewer", u"%s", addresses->Get(index).Text());
}
