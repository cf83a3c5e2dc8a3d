#include "ZRMain_old/App/ZRLogUpload/ZRLogUpload.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/DownloadCache.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Core/ZipFiles.h"
#include "VUdod/Base/Util/Json.h"

#include <algorithm>
#include <json/value.h>

namespace
{
constexpr size_t mostFiles = 2;

template <class... Values>
void Log(std::u16string_view format, const Values&... values)
{
    Util::Log::Write(Util::Log::Failure, u"UploadLog", format, values...);
}

struct Task
{
    std::u16string id;
    uint64_t start = 0;
    uint64_t end = 0;
};

// Reads the last task of the list.
std::optional<Task> ReadTask(std::string_view json)
{
    using namespace ZRUtil::Json;
    const auto root = Parse(json);
    if (!root)
        return std::nullopt;
    const Value& tasks = GetMember(GetMember(*root, "result"), "tasks");
    if (!tasks.isArray() || tasks.empty())
        return std::nullopt;
    const Value& task = tasks[tasks.size() - 1];
    const auto id = GetString(task, "taskUuid");
    const auto start = GetString(GetMember(task, "data"), "startDate");
    const auto end = GetString(GetMember(task, "data"), "endDate");
    if (!id || id->empty() || !start || !end)
        return std::nullopt;
    const auto time = [](const std::string& text)
    { return Util::Text::LeadingNumber(Util::Convert::WSFromUtf8(text)); };
    return Task{Util::Convert::WSFromUtf8(*id), time(*start), time(*end)};
}

uint64_t ToNumber(uint64_t unixSeconds)
{
    const auto [date, hour, minute, second] = Clock::LocalTime(unixSeconds);
    const uint64_t day = uint64_t(date.year) * 10000 + date.month * 100 + date.day;
    return day * 1000000 + hour * 10000 + minute * 100 + second;
}

std::u16string GetLogFolder() { return FS::CombineQNC(FS::GetAppDataFolder(), u"Corvane\\Logs"); }
} // namespace

std::vector<FS::FileInfo> SelectLogFiles(std::vector<FS::FileInfo> files, uint64_t start, uint64_t end)
{
    std::ranges::stable_sort(files, {}, &FS::FileInfo::lastWritten);
    if (!start || end < start || files.empty() || end < ToNumber(files.front().created))
        return {};
    const auto writtenAt = [](const FS::FileInfo& file) { return ToNumber(file.lastWritten); };
    const auto first = std::ranges::lower_bound(files, start, {}, writtenAt);
    auto last = std::ranges::lower_bound(files, end, {}, writtenAt);
    if (last != files.end())
        ++last;
    return {first, last};
}

void ZRLogUpload::OnTaskList(const std::u16string& path)
{
    const auto content = path.empty() ? std::nullopt : FS::ReadFile(path);
    if (!content)
        return;
    const auto task = ReadTask(*content);
    if (!task)
    {
        DropFromDownloadCache(path);
        return Log(u"Get Time From Json File not right,file is :%s", Util::Convert::WSFromUtf8(*content));
    }
    const auto files = FS::ListFiles(FS::CombineQNC(GetLogFolder(), u"ZRApp*"));
    if (files.empty())
        return Log(u"Can't Get Log Files");
    const auto chosen = SelectLogFiles(files, task->start, task->end);
    if (chosen.empty())
        return Log(u"donot have logs  match time");
    if (chosen.size() > mostFiles)
        return Log(u"the mathed file > 2");
    UpLoadLogs(task->id, chosen);
}

void ZRLogUpload::UpLoadLogs(std::u16string_view taskId, const std::vector<FS::FileInfo>& files)
{
    constexpr std::u16string_view archive = u"logs.zip";
    const std::u16string folder = GetLogFolder();
    CZipFiles zip;
    for (const FS::FileInfo& file : files)
        zip.AddFile(folder, std::u16string_view(file.path).substr(file.path.find_last_of(u"/\\") + 1));
    if (!zip.GetZipFile(folder, archive))
        return Log(u"generater zip files fail,zip path is: %s", folder);

    const std::u16string path = FS::CombineQNC(folder, archive);
    m_upload.AddFormData("taskUuid", taskId);
    if (!m_upload.UploadFormData(KZLoadString(u"URL_UploadLogs"), "file", path))
        Log(u"m_httpUpload.UploadFormData fail,taskUuid :%s,file: %s", taskId, path);
}

void ZRLogUpload::OnUploaded(uint32_t code)
{
    if (code != CKZHttpDownload::complete)
        return Log(u"UZRLogUpload::OnDownloadCompleteerror, code is : %d", code);
    const auto answer = ZRUtil::Json::Parse(FS::ReadFile(m_upload.GetDownloadedFilePath()).value_or(""));
    const int32_t result = answer ? ZRUtil::Json::GetInt(*answer, "retcode").value_or(0) : 0;
    if (result)
        Log(u"Upload logs fail,error code %d,msg: %s", result,
            Util::Convert::WSFromUtf8(ZRUtil::Json::GetString(*answer, "msg").value_or("")));
}
