#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

#include "VUdod/Base/Util/Image.h"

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
    // The download comes first: if the picture is on disk already, the default one is not shown at all.
    m_download.Download(url);
    if (!defaultImage.empty())
        SetDefaultImage(defaultImage, true);
}

void NetImageCtrlHelper::FetchIfMissing()
{
    if (!m_isDownloaded)
        m_download.Download(std::u16string(m_download.GetUrl()));
}

bool NetImageCtrlHelper::ShowFile(const std::u16string& file)
{
    const TexturePtr picture = m_element ? ZRUtil::Image::LoadTexture(file) : nullptr;
    if (!picture)
        return false;
    m_element->SetImage(Compose(picture));
    return true;
}
