#include "ZRMain_old/App/Plugin/PaySwitch/ZRPaySwitchPlugin.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Core/WebOrigin.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/App/ZRAppUtil.h"

#include <json/value.h>

using Util::Convert::Utf8FromWS;
using Util::Log::Failure;
using Util::Log::Information;
using ZRUtil::Json::GetInt;

namespace
{
constexpr char16_t tag[] = u"ZRPaySwitch";
constexpr std::u16string_view missingNumber = u"Failed to get 'int' data from result object!";
constexpr std::string_view transferredFlag = "IsBalanceTransfered";

ComPtr<IZRKeyValueDomain> OpenStore()
{
    return ZRUtil::Core::OpenStore(ZRGift::GetAccountDomain(u"ZRPaySwitch"));
}

void StoreTransferred(bool isTransferred)
{
    if (const auto store = OpenStore(); store && store->GetInt(transferredFlag, -1) != isTransferred)
        store->SetInt(transferredFlag, isTransferred);
}

// A change of the switch shows with the next balance.
void SetGiftSwitch(bool isOn)
{
    ZRPaySwitch::SetGiftSwitch(isOn);
    if (const auto gifts = Util::Core::GetService<IZRGift>())
        gifts->RequestBalance();
}

// An error page may be long, and may quote the request with its key.
std::string_view QuotablePart(std::string_view answer, std::string_view key)
{
    constexpr size_t longest = 200;
    return answer.substr(0, std::min(longest, answer.find(key)));
}
} // namespace

ZRPaySwitchPlugin::ZRPaySwitchPlugin()
{
    m_keyEvents->OnSKeyCallback = [this](uint64_t, std::u16string_view key, uint32_t error)
    {
        m_keyEvents.ResetEvtSrc();
        if (error)
            return;
        m_key = key;
        RequestForPaySwitchInfo();
    };
}

void ZRPaySwitchPlugin::OnInit()
{
    if (const auto keys = ZRUtil::Core::GetKeyMgr())
    {
        m_keyEvents.SetEvtSrc(keys);
        keys->RequestSKey();
    }
}

// The switch keeps its value.
void ZRPaySwitchPlugin::OnUninit()
{
    m_keyEvents.ResetEvtSrc();
    m_download.CancelDownload();
    m_tasks.RevokeAll();
}

// --- The switch

void ZRPaySwitchPlugin::RequestForPaySwitchInfo()
{
    const auto store = OpenStore();
    if (!store || !store->GetInt(transferredFlag))
        return Get(Cgi::PaySwitchInfo, KZLoadString(u"URL_GiftPaySwitch"));
    Util::Log::Write(Information, tag,
                     u"Pay switch is already completed according to the local registry key!");
    SetGiftSwitch(true);
}

void ZRPaySwitchPlugin::OnGetPaySwitchInfo(const Json::Value& result)
{
    const auto balance = GetInt(result, "balance");
    const auto isOn = GetInt(result, "gift_switch");
    const auto hasIPhone = GetInt(result, "is_ios");
    const auto isTransferred = GetInt(result, "is_transfered");
    if (!balance || !isOn || !hasIPhone || !isTransferred)
        return Util::Log::Write(Failure, tag, missingNumber);
    SetGiftSwitch(*isOn);
    Util::Log::Write(Information, tag,
                     u"OnGetPaySwitchInfo: [balance = %i, gift_switch = %i, is_ios = %i, is_transfered = %i]",
                     *balance, *isOn, *hasIPhone, *isTransferred);
    StoreTransferred(*isTransferred);

    if (!*isOn || *isTransferred)
        return;
    if (*balance && *hasIPhone)
        m_tasks.Post(0, &ZRPaySwitchPlugin::AskForClient);
    else
        TransferBalance(Client::Computer);
}

// --- The transfer

void ZRPaySwitchPlugin::AskForClient()
{
    const int32_t answer = ZRUtil::ShowMessageBox(
        ZRAppUtil::GetMainWnd(this), KZLoadString(u"PaySwitchMsgBox_Select_Text_old"),
        KZLoadString(u"PaySwitchMsgBox_Select_Btn_PC"), KZLoadString(u"PaySwitchMsgBox_Select_Btn_IOS"),
        KZLoadString(u"PaySwitchMsgBox_Select_Title"));
    if (!GetRoom() || (answer != MessageBoxResult::FirstButton && answer != MessageBoxResult::SecondButton))
        return;
    m_chosenClient = answer == MessageBoxResult::FirstButton ? Client::Computer : Client::IPhone;
    TransferBalance(*m_chosenClient);
}

void ZRPaySwitchPlugin::TransferBalance(Client client)
{
    const std::u16string address = FormatNamed(KZLoadString(u"URL_TransferBalance"), {{u"client", client}});
    Util::Log::Write(Information, tag, u"Request for transfer balance cgi, [url = %s]", address);
    ZRGift::OnReward();
    Get(Cgi::TransferBalance, address);
}

void ZRPaySwitchPlugin::OnGetTransferBalanceResult(int32_t retcode, const Json::Value& result)
{
    const auto amount = GetInt(result, "transfor_balance");
    const auto wasTransferredBefore = GetInt(result, "is_transfered");
    if (!amount || !wasTransferredBefore)
        return Util::Log::Write(Failure, tag, missingNumber);
    Util::Log::Write(Information, tag,
                     u"OnGetTransferBalanceResult: [retcode = %i, transfer_balance = %i, is_transfered = %i]",
                     retcode, *amount, *wasTransferredBefore);
    if (retcode || *wasTransferredBefore)
    {
        Util::Log::Write(Failure, tag, u"Failed to transfer balance! [Uid = %llu]",
                         ZRUtil::Core::GetSelfUid());
        return m_tasks.Post(0, &ZRPaySwitchPlugin::ShowTip,
                            KZLoadString(u"PaySwitchMsgBox_FailedToTransferBalance"));
    }
    StoreTransferred(true);
    if (*amount > 0)
        m_tasks.Post(0, &ZRPaySwitchPlugin::ShowTip, DescribeTransfer(*amount));
}

std::u16string ZRPaySwitchPlugin::DescribeTransfer(int32_t amount) const
{
    if (!m_chosenClient)
        return FormatNamed(KZLoadString(u"PaySwitchMsgBox_Tips_Text"), {{u"balance", amount}});
    const std::u16string client = m_chosenClient == Client::IPhone
                                      ? u" " + KZLoadString(u"PaySwitchMsgBox_Select_Btn_IOS")
                                      : KZLoadString(u"PaySwitchMsgBox_Select_Btn_PC");
    return FormatNamed(KZLoadString(u"PaySwitchMsgBox_Tips_WithClient"),
                       {{u"balance", amount}, {u"client", client}});
}

void ZRPaySwitchPlugin::ShowTip(std::u16string text)
{
    ZRUtil::ShowMessageBox(ZRAppUtil::GetMainWnd(this), text, KZLoadString(u"PaySwitchMsgBox_Tips_Btn"), {},
                           KZLoadString(u"PaySwitchMsgBox_Tips_Title"));
}

// --- Both addresses are asked, and answer, in the same way

void ZRPaySwitchPlugin::Get(Cgi cgi, std::u16string_view address)
{
    m_running = cgi;
    const auto origin = WebOrigin::Of(address);
    const std::u16string cookie = Format(u"uin=%lld;skey=%s", ZRUtil::Core::GetSelfUin(), m_key);
    if (!origin || !origin->KeepsSecrets() ||
        !m_download.DownloadToBuffer(address, "Cookie", Utf8FromWS(cookie)))
        OnDownloadComplete(CKZHttpDownload::broken);
}

void ZRPaySwitchPlugin::OnDownloadComplete(uint32_t code)
{
    // The old balance may have been moved, whatever the answer says, and also when none comes.
    if (m_running == Cgi::TransferBalance)
        ZRGift::OnReward();
    if (code != CKZHttpDownload::complete)
        return Util::Log::Write(Failure, tag, u"Failed to request CGI! [CGI type = %i]", m_running);
    const std::string& text = m_download.GetBuffer();
    if (text.empty())
        return Util::Log::Write(Failure, tag, u"Failed to get result from CGI! [CGI type = %i]", m_running);
    const auto answer = ZRUtil::Json::Parse(text);
    if (!answer)
        return Util::Log::Write(Failure, tag, u"Failed to parse json! [Json string = %s]",
                                QuotablePart(text, Utf8FromWS(m_key)));
    const int32_t retcode = GetInt(*answer, "retcode").value_or(-1);
    if (retcode)
        Util::Log::Write(Failure, tag, u"CGI return code is not equal to 0! [retcode = %i]", retcode);
    const Json::Value& result = ZRUtil::Json::GetMember(*answer, "result");
    if (!result.isObject() && !result.isNull())
        return Util::Log::Write(Failure, tag, u"CGI result is not an object!");

    if (m_running == Cgi::TransferBalance)
        OnGetTransferBalanceResult(retcode, result);
    else if (!retcode)
        OnGetPaySwitchInfo(result);
}
