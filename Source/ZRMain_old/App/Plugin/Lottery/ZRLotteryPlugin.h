#pragma once

#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/Question.h"
#include "ZRMain_old/App/Ctrl/ZRWindowHolder.h"
#include "ZRMain_old/App/Include/IZRLotteryPlugin.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"
#include "ZRMain_old/App/Plugin/Lottery/ZRLotteryPushWnd.h"
#include "ZRMain_old/App/Plugin/Lottery/ZRLotteryWnd.h"

// Where the lottery is open to the user, its entrance stands in the middle panel and opens its window. Wins
// are announced beside it.
class ZRLotteryPlugin : public ComClass<IZRPluginImpl<IZRLotteryPlugin>>
{
public:
    static constexpr GUID clsid = "{A73E1613-E944-47FA-BC04-4FC4FB7E2A01}"_guid;

    HRESULT PlaceEntrance() override;
    std::optional<POINT> GetLotteryEntryPos() override;

private:
    void OnInit() override;
    void OnUninit() override;

    void RequestLotteryConfig();
    void OnRecvReply_LotteryConfig(const ZRReply& reply,
                                   const mavu::love::GetUserDrawlotteryConfigRsp& config);
    void CreateEntryImage(std::u16string_view url);
    void OnEntryPicture(const std::u16string& file);
    void Report(bool isOpen);

    void OnEntryImageClick();
    ComPtr<ZRLotteryWnd> BuildWindow();
    ComPtr<ZRLotteryPushWnd> CreatePushWnd();

    ZRWindowHolder<IQVImage> m_entrance;
    ZRWindowHolder<ZRLotteryPushWnd> m_toast;
    ZRWindowHolder<ZRLotteryWnd> m_window;

    ZRQuestion m_question;
    CachedHttpDownload m_picture{[this](const std::u16string& file) { OnEntryPicture(file); }};
    QVListener m_listener;
};
