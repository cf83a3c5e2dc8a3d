#include "VUdod_old/Kernel/UserMgr/ZRUserUploader.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Env.h"
#include "VUdod/Base/Util/Json.h"

#include <json/json.h>

void ZRUserUploader::Upload(UploadType type, std::u16string_view path)
{
    m_tasks.push_back({type, std::u16string(path)});
    if (m_tasks.size() == 1)
        StartNext();
}

void ZRUserUploader::StartNext()
{
    if (!Start(m_tasks.front()))
        m_notStarted.SetTimeout(0);
}

bool ZRUserUploader::Start(const Task& task)
{
    const auto core = ZRUtil::Core::GetCore();
    if (!core)
        return false;
    const ZRImageCredentials credentials = core->GetImageCredentials();
    m_transfer.AddFormData("type", Util::Text::FromNumber(uint32_t(task.type)));
    m_transfer.AddFormData("uid", Util::Text::FromNumber(core->GetSelfUid()));
    m_transfer.AddFormData("appid", Util::Convert::WSFromUtf8(credentials.appId));
    m_transfer.AddFormData("user_sig", Util::Convert::WSFromUtf8(credentials.userSignature));
    if (ZRUtil::Env::IsTestEnv())
        m_transfer.AddFormData("isTest", u"1");
    return m_transfer.UploadFormData(KZLoadString(u"URL_UploadPic"), "image", task.path);
}

void ZRUserUploader::Finish(const std::string& fileId)
{
    const UploadType type = m_tasks.front().type;
    m_tasks.pop_front();
    if (!m_tasks.empty())
        StartNext();
    m_onUploaded(type, fileId);
}

// {"errCode": 0, "srvCode": 0, "data": {"fileId": "…"}}
std::string ZRUserUploader::ReadAnswer() const
{
    const auto text = FS::ReadFile(m_transfer.GetDownloadedFilePath());
    const auto answer = text ? ZRUtil::Json::Parse(*text) : std::nullopt;
    if (!answer || !answer->isObject())
        return "";
    const int32_t code = ZRUtil::Json::GetInt(*answer, "errCode").value_or(0);
    const std::string fileId = ZRUtil::Json::GetString((*answer)["data"], "fileId").value_or("");
    Util::Log::Write(Util::Log::Information, u"ZRUserUploader", u"errorCode=%d, srvCode=%d, strFileId=%s",
                     code, ZRUtil::Json::GetInt(*answer, "srvCode").value_or(0), fileId);
    return code == 0 ? fileId : "";
}
