#pragma once

#include "Platform/Core/Log.h"

#include <fstream>
#include <mutex>

// Writes log records to one file a day, below the user's data folder, and keeps the files of a week.
class HostLog
{
public:
    explicit HostLog(Util::Log::Level upTo = Util::Log::Information);
    ~HostLog() { m_stop(); }
    HostLog(const HostLog&) = delete;
    HostLog& operator=(const HostLog&) = delete;

private:
    void Write(const tagLogObj& record);

    std::mutex m_lock; // records come on any thread
    std::u16string m_name;
    std::ofstream m_file;
    std::function<void()> m_stop;
};
