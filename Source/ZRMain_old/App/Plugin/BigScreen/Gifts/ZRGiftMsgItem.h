#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Ctrl/NetImageCtrlHelper.h"

struct ZRPushedGift;

// A row of the gift screen: who has given whom what, and how many.
class ZRGiftMsgItem final : public ControlBase<IQVControl>
{
public:
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    void Show(const ZRPushedGift& gift);

protected:
    void OnDestroy() override { m_picture.SetImageUrl({}); }

private:
    void ShareRoomForNames();

    ComPtr<IQVLabel> m_sender;
    ComPtr<IQVLabel> m_receiver;
    ComPtr<IQVLabel> m_count;
    std::optional<std::u16string> m_pictureUrl;
    NetImageCtrlHelper m_picture;
};
