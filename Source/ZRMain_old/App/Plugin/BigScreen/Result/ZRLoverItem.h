#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

enum class ZRLoverMode : int32_t
{
    Small = 0,
    Large = 1
};

// A partner of a couple: the head on the side of the other, the name on a band, and half of a banner.
class ZRLoverItemImpl : public ControlBase<IQVControl>
{
public:
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetUser(IZRUser* user);
    // Ignores a number that is no mode.
    void SetMode(ZRLoverMode mode);

protected:
    explicit ZRLoverItemImpl(bool isMan);

    void OnDestroy() override;

private:
    void ShowHead();
    void ShowName();

    const bool m_isMan;
    ComPtr<IZRUser> m_user;
    int32_t m_headSize = 120;

    ComPtr<IQVImage> m_head;
    ComPtr<IQVLabel> m_name;
    ComPtr<IQVImage> m_band;
    ComPtr<IQVImage> m_banner;
    std::optional<ZRHeadCtrlHelper> m_headHelper;
    EventSink<IZRUserEvt> m_userEvents;
};

class ZRMaleLoverItem : public ZRLoverItemImpl
{
public:
    static constexpr GUID clsid = "{C47A0E63-58B9-4D71-8A2C-F3961D5E07B4}"_guid;

    ZRMaleLoverItem() : ZRLoverItemImpl(true) {}
};

class ZRFemaleLoverItem : public ZRLoverItemImpl
{
public:
    static constexpr GUID clsid = "{8B25D9F1-0C47-4E96-B583-61AE72C4D03F}"_guid;

    ZRFemaleLoverItem() : ZRLoverItemImpl(false) {}
};
