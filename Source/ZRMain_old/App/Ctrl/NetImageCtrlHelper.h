#pragma once

#include "Platform/Gui/IQVImage.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"

// Shows a picture from the network on an image element. When it does not come or cannot be read, the element
// keeps what it shows.
class NetImageCtrlHelper
{
public:
    NetImageCtrlHelper() = default;
    virtual ~NetImageCtrlHelper() = default;
    NetImageCtrlHelper(const NetImageCtrlHelper&) = delete;
    NetImageCtrlHelper& operator=(const NetImageCtrlHelper&) = delete;

    void SetElement(IQVImage* element) { m_element = element; }
    // Shows the default picture at once if it is a new one or `force` is given, but never in place of the
    // picture that has come.
    void SetDefaultImage(std::u16string_view path, bool force = false);
    // The default picture, if one is given, shows at once. A picture that is still on its way from an earlier
    // address does not come any more.
    void SetImageUrl(std::u16string_view url, std::u16string_view defaultImage = {});

protected:
    IQVImage* GetElement() const { return m_element; }
    const std::u16string& GetImageUrl() const { return m_download.GetUrl(); }
    // Another try for the picture of that address, unless it has come or is on its way.
    void FetchIfMissing();
    // Puts the picture of a file on the element; false when it cannot be read.
    virtual bool ShowFile(const std::u16string& file);
    // Makes the picture that the element shows, such as a round head, from the one in the file.
    virtual TexturePtr Compose(const TexturePtr& picture) { return picture; }

private:
    ComPtr<IQVImage> m_element;
    std::u16string m_defaultImage;
    bool m_isDownloaded = false; // the picture of the address is shown
    CachedHttpDownload m_download{[this](const std::u16string& file) { m_isDownloaded = ShowFile(file); }};
};
