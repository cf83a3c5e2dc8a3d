#include "ZRMain_old/App/Plugin/ActivityLayer/ZRActivityLayerNetMgr.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/activity.pb.h"

using namespace mavu::love;

namespace
{
constexpr char16_t tag[] = u"ZRActivityLayerNetMgr";
}

void ZRActivityLayerNetMgr::RequestActivityLayerInfo()
{
    if (!m_question.Ask(Command::GetActEntranceConfig, ActEntranceConfigReq(),
                        std::bind_front(&ZRActivityLayerNetMgr::OnRecvReply_ActivityLayerInfo, this)))
        Util::Log::Write(Util::Log::Failure, tag, u"RequestActivityLayerInfo Send Fail!");
}

void ZRActivityLayerNetMgr::OnRecvReply_ActivityLayerInfo(const ZRReply& reply,
                                                          const ActEntranceConfigRsp& slots)
{
    if (reply.code == ErrorCode::TimeOut)
        return Util::Log::Write(Util::Log::Failure, tag, u"Timeout, cmd=%u",
                                Command::GetActEntranceConfig.number);
    if (!reply.Succeeded())
        return Util::Log::Write(Util::Log::Failure, tag, u"RequestActivityLayerInfo Recv Error=%d",
                                reply.code);

    const std::u16string localFile = FS::GetAppDataFolder() + u"\\zr\\activityLayers.json";
    if (ZRUtil::Env::GetLayerMode() == 1 && FS::IsFileExist(localFile))
        return void(ShowWindowsFromFile(localFile));

    ZRActivityConfig config;
    for (int32_t i = 0; i < slots.configs_size(); ++i)
        if (slots.configs(i).enabled() && !config.ParseJson(slots.configs(i).config_json()))
            Util::Log::Write(Util::Log::Failure, tag, u"ParseJson slot %d failed\n", i);
    Fire(&IZRActivityLayerNetMgrEvt::OnActivityLayerInfoCallback, config);
}

HRESULT ZRActivityLayerNetMgr::ShowWindows(std::u16string_view json)
{
    ZRActivityConfig config;
    if (!config.ParseJson(Util::Convert::Utf8FromWS(json)))
    {
        Util::Log::Write(Util::Log::Failure, tag, u"ParseJson failed");
        return E_FAIL;
    }
    m_question.Renew();
    Fire(&IZRActivityLayerNetMgrEvt::OnActivityLayerInfoCallback, config);
    return S_OK;
}

HRESULT ZRActivityLayerNetMgr::ShowWindowsFromFile(std::u16string_view path)
{
    auto text = FS::ReadFile(path);
    if (!text)
        return E_FAIL;
    // A line of the file may be broken anywhere, even in an address.
    std::erase_if(*text, [](char c) { return c == '\r' || c == '\n'; });
    return ShowWindows(Util::Convert::WSFromUtf8(*text));
}
