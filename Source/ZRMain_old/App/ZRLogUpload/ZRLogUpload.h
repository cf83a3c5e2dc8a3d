#pragma once

#include "Platform/Com/ComClass.h"
#include "Platform/Core/Files.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"

struct IZRLogUpload : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{A53562C5-5103-44D0-BCB7-6BA8EDF57FDB}"_guid;

    // The address of a task list. False when it cannot be fetched.
    virtual bool FetchTasks(std::u16string_view url) = 0;
};

// Sends the service side the logs that it asks for: a task list names a span of time, and the log files of
// that time are packed and uploaded. Every failure is logged, and nothing is tried again.
class ZRLogUpload : public ComClass<IZRLogUpload>
{
public:
    static constexpr GUID clsid = "{0CA41B4A-6863-43A1-878D-C34FFB42761A}"_guid;

    bool FetchTasks(std::u16string_view url) override { return m_taskList.Download(url); }

private:
    void OnTaskList(const std::u16string& path);
    void UpLoadLogs(std::u16string_view taskId, const std::vector<FS::FileInfo>& files);
    void OnUploaded(uint32_t code);

    CachedHttpDownload m_taskList{[this](const std::u16string& path) { OnTaskList(path); }};
    CKZHttpDownload m_upload{[this](uint32_t code) { OnUploaded(code); }};
};

// The files that were written to between two times, from the oldest on. Times are numbers like
// 20260131235959, in local time; 0 chooses nothing.
std::vector<FS::FileInfo> SelectLogFiles(std::vector<FS::FileInfo> files, uint64_t start, uint64_t end);
