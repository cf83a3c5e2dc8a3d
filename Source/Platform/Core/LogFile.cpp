#include "Platform/Core/LogFile.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

namespace
{
constexpr size_t daysKept = 14;

std::u16string LogFolder() { return FS::CombineQNC(FS::GetAppDataFolder(), u"Corvane\\Logs"); }
} // namespace

CKZLogFile::CKZLogFile()
{
    m_stop = Util::Log::Listen([this](const tagLogObj& record) { Write(record); }, Util::Log::Information);
}
CKZLogFile::~CKZLogFile() { m_stop(); }

void CKZLogFile::Write(const tagLogObj& record)
{
    const auto [date, hour, minute, second] = Clock::LocalTime(record.time);
    const std::u16string day = Format(u"%04d-%02d-%02d", date.year, date.month, date.day);
    const std::u16string line = Format(u"%02d:%02d:%02d %u %s %s: %s\n", hour, minute, second, record.level,
                                       record.tag, record.method, record.text);

    const std::lock_guard guard(m_lock);
    if (day != m_day)
        Open(day);
    m_file << Util::Convert::Utf8FromWS(line) << std::flush;
}

void CKZLogFile::Open(const std::u16string& day)
{
    m_day = day;
    FS::CreateDirectory(LogFolder());
    const auto kept = FS::ListFiles(FS::CombineQNC(LogFolder(), u"ZRApp*"));
    for (size_t i = 0; i + daysKept <= kept.size(); ++i)
        FS::DeleteFile(kept[i].path);
    const std::u16string path = FS::CombineQNC(LogFolder(), Format(u"ZRApp-%s.log", day));
    m_file = std::ofstream(Util::Convert::Utf8FromWS(FS::ConvertToPureFile(path)), std::ios::app);
}
