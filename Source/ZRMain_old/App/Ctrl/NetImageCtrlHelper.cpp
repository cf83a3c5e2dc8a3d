#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

#include "Platform/Graphics/IQVImageObject.h"

void NetImageCtrlHelper::SetImageUrl(std::u16string_view url, std::u16string_view defaultImage)
{
    if (!defaultImage.empty())
        ShowFile(std::u16string(defaultImage));
    m_download.Download(url);
}

bool NetImageCtrlHelper::ShowFile(const std::u16string& file)
{
    const auto picture = Make<IQVImageObject>();
    if (!m_element || !picture->Load(file))
        return false;
    m_element->SetImage(Compose(picture->GetTexture()));
    return true;
}
