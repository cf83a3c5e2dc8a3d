#pragma once

#include "Platform/Gui/IQVImage.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Include/ZR/Core/IImageViewerWnd.h"

// Shows one photo at a time, in a window of the photo's size. A click on anything but the page buttons hides
// the window.
class ImageViewerWnd : public ControlBase<IImageViewerWnd>
{
public:
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void ShowImages(int32_t index, IKZArray* urls) override;

protected:
    void OnDestroy() override { m_download.CancelDownload(); }

private:
    void ShowPhoto(size_t index);
    void OnDownloaded(const std::u16string& file);

    ComPtr<IQVImage> m_image;
    ComPtr<IQVElement> m_pagePrev;
    ComPtr<IQVElement> m_pageNext;
    std::vector<std::u16string> m_urls;
    size_t m_index = 0;
    CachedHttpDownload m_download{[this](const std::u16string& file) { OnDownloaded(file); }};
};
