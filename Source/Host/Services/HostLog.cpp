#include "Host/Services/HostLog.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <algorithm>

static std::u16string LogFolder() { return FS::GetAppDataFolder() + u"/Corvane/Logs"; }

HostLog::HostLog(Util::Log::Level upTo)
{
    constexpr uint64_t week = 7 * 24 * 3600;
    for (const FS::FileInfo& file : FS::ListFiles(LogFolder() + u"/ZRApp*"))
        if (file.lastWritten + week < Clock::UnixMilliseconds() / 1000)
            FS::DeleteFile(file.path);
    m_stop = Util::Log::Listen([this](const tagLogObj& record) { Write(record); }, upTo);
}

void HostLog::Write(const tagLogObj& record)
{
    const auto [date, hour, minute, second] = Clock::LocalTime(record.time);
    // The log upload finds the files by the beginning of their names.
    const std::u16string name = Format(u"ZRApp_%04d%02d%02d.log", date.year, date.month, date.day);
    std::u16string line = Format(u"%02d:%02d:%02d %u %s %s: %s", hour, minute, second, record.level,
                                 record.tag, record.method, record.text);
    // A record stays on one line, even if somebody's name has a line break.
    std::replace_if(
        line.begin(), line.end(), [](char16_t c) { return c < u' '; }, u' ');

    const std::lock_guard guard(m_lock);
    // After the disk has been full, the stream refuses everything, so the file is opened again.
    if (name != m_name || !m_file)
    {
        m_name = name;
        FS::CreateDirectory(LogFolder());
        m_file.close();
        m_file.open(Util::Convert::Utf8FromWS(LogFolder() + u"/" + name), std::ios::app);
    }
    m_file << Util::Convert::Utf8FromWS(line) << std::endl;
}
