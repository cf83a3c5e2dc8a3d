#include "ZRMain_old/App/Ctrl/Photos/ImageViewerWnd.h"

#include "Platform/Graphics/CxImage.h"

#include <algorithm>

namespace
{
constexpr int32_t longestSide = 800;
constexpr int32_t frame = 60; // both sides together
constexpr SIZE withoutPhoto{400, 400};

SIZE WindowSizeFor(const CxImage& photo)
{
    if (photo.IsEmpty())
        return withoutPhoto;
    const auto [width, height] = photo.Size();
    const int32_t side = std::max({width, height, longestSide});
    return {width * longestSide / side + frame, height * longestSide / side + frame};
}
} // namespace

HRESULT ImageViewerWnd::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml_old:Profile.xml|ImageViewerWnd", parent)))
        return E_FAIL;
    m_image = Find<IQVImage>(u"image");
    m_pagePrev = Find(u"PagePrev");
    m_pageNext = Find(u"PageNext");
    if (!m_image || !m_pagePrev || !m_pageNext)
        return Destroy(), E_FAIL;

    SetAutoHide(true);
    On(this, QVEvent::Click, [this] { Hide(); });
    if (const auto close = Find(u"closebtn"))
        On(close, QVEvent::Click, [this] { Hide(); });
    On(m_pagePrev, QVEvent::Click, [this] { ShowPhoto(m_index - 1); });
    On(m_pageNext, QVEvent::Click, [this] { ShowPhoto(m_index + 1); });
    // OnDownloaded shows the window, so hiding the window also ends the download.
    OnMessageOf(this, QVMsg::Sized,
                [this](QVMessage&)
                {
                    if (IsHidden())
                        m_download.CancelDownload();
                });
    return S_OK;
}

void ImageViewerWnd::ShowImages(int32_t index, IKZArray* urls)
{
    if (!m_image || IsDestroyed() || !urls || urls->Count() == 0)
        return;
    m_urls.clear();
    for (const KZValue& url : *urls)
        m_urls.push_back(url.Text());
    ShowPhoto(size_t(std::clamp(index, 0, int32_t(m_urls.size()) - 1)));
}

void ImageViewerWnd::ShowPhoto(size_t index)
{
    if (index >= m_urls.size())
        return;
    m_index = index;
    m_pagePrev->SetHidden(index == 0);
    m_pageNext->SetHidden(index + 1 == m_urls.size());
    m_image->SetPicture(u"platformres:app\\default_image.png");
    m_download.Download(m_urls[index]);
}

void ImageViewerWnd::OnDownloaded(const std::u16string& file)
{
    if (file.empty())
        return;
    const CxImage photo = CxImage::Load(file);
    if (!photo.IsEmpty())
        m_image->SetPicture(file);
    const SIZE size = WindowSizeFor(photo);
    SetSize(size.cx, size.cy);
    Show();
    Centre();
}
