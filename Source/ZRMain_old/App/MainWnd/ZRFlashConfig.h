#pragma once

#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "ZRMain_old/App/Include/IFullScreenAnimation.h"

// An animation that the server pushes as JSON. Its movie is downloaded and then shown over the room window,
// unless the download took too long.
class ZRFlashConfig
{
public:
    using OnEnd = std::function<void()>;

    // Calls the handler, which may destroy this object, after the download; at once if there is none.
    void Parse(std::string_view json, OnEnd onEnd);

private:
    void OnDownloaded(const std::u16string& file);

    ZRFullScreenAnimationInfo m_info{.renewPlayer = true};
    std::u16string m_parameters;
    uint32_t m_start = 0;
    OnEnd m_onEnd;
    CachedHttpDownload m_download{[this](const std::u16string& file) { OnDownloaded(file); }};
};
