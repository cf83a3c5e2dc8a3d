#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRBadgeInfo.h"
#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

// Shows a user's badge on an image element, and tells the badge where its picture lies.
class ZRBadgeIconCtrlHelper final : public NetImageCtrlHelper
{
public:
    // The size is in pixels.
    void SetBadge(IZRUserBadgeInfo* badge, int32_t size);

protected:
    bool ShowFile(const std::u16string& file) override;

private:
    ComPtr<IZRBadgeInfo> m_badge;
    int32_t m_size = 0;
};
