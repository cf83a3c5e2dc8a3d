#pragma once

#include "Platform/Core/EventSource.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/MessageLoop.h"
#include "VUdod/Base/Util/Json.h"
#include "VUdod/Include/ZR/Core/IZRKeyMgr.h"
#include "ZRMain_old/App/Plugin/IZRPluginImpl.h"

// Asks, once in each room, whether the new pay service is switched on, and has the user's old balance moved
// there. Each step follows from the answer to the one before: session key, switch, the question for the
// client, transfer. All that is seen of it are message boxes.
class ZRPaySwitchPlugin : public ComClass<IZRPluginImpl<>>
{
public:
    static constexpr GUID clsid = "{F047E125-1F7D-48C5-8F23-48AEB49DBE8D}"_guid;

    ZRPaySwitchPlugin();

private:
    // The numbers stand in the log, and in the address of the transfer.
    enum class Cgi
    {
        PaySwitchInfo = 1,
        TransferBalance = 2
    };
    enum class Client
    {
        IPhone = 1,
        Computer = 2
    };

    void OnInit() override;
    void OnUninit() override;

    void RequestForPaySwitchInfo();
    void OnGetPaySwitchInfo(const ZRUtil::Json::Value& result);
    void AskForClient();
    void TransferBalance(Client client);
    void OnGetTransferBalanceResult(int32_t retcode, const ZRUtil::Json::Value& result);
    std::u16string DescribeTransfer(int32_t amount) const;
    void ShowTip(std::u16string text);

    void Get(Cgi cgi, std::u16string_view address);
    void OnDownloadComplete(uint32_t code);

    std::u16string m_key;
    Cgi m_running = Cgi::PaySwitchInfo;
    // Nothing when the user was not asked.
    std::optional<Client> m_chosenClient;

    EventSink<IZRKeyMgrEvt> m_keyEvents;
    CKZHttpDownload m_download{[this](uint32_t code) { OnDownloadComplete(code); }};
    AsyncTask::ScopedRunnableMethodFactory<ZRPaySwitchPlugin> m_tasks{this};
};
