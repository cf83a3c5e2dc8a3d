#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

#include "Platform/Graphics/IQVImageObject.h"

void NetImageCtrlHelper::SetDefaultImage(std::u16string_view path, bool force)
{
    if (!force && path == m_defaultImage)
        return;
    m_defaultImage = path;
    if (!m_isDownloaded)
        ShowFile(m_defaultImage);
}

void NetImageCtrlHelper::SetImageUrl(std::u16string_view url, std::u16string_view defaultImage)
{
    m_isDownloaded = false;
    if (!defaultImage.empty())
        SetDefaultImage(defaultImage, true);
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
