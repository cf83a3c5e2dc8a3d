#include "ZRMain_old/App/Ctrl/Photos/PhotoViewer.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod/Include/ZR/Core/IZRPhotoViewer.h"

void ZRUtil::ViewPhotos(std::span<const std::u16string> keys, size_t first)
{
    constexpr int32_t largePhoto = 320;
    const auto viewer = Util::Core::GetService<IZRPhotoViewer>();
    if (!viewer)
        return;
    const auto addresses = Make<IKZArray>();
    for (const std::u16string& key : keys)
        addresses->Append(Kernel::MakeUserPicUrl(key, largePhoto));
    viewer->Show(int32_t(first), addresses);
}
