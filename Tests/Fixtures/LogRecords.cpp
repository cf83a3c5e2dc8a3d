#include "Tests/Fixtures/LogRecords.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Text.h"

#include <utility>

LogRecords::LogRecords()
{
    m_stop = Util::Log::Listen(
        [this](const tagLogObj& record) {
            m_texts[Util::Convert::Utf8FromWS(record.tag)].push_back(Util::Convert::Utf8FromWS(record.text));
        });
}

std::vector<std::string> LogRecords::Take(const std::string& tag) { return std::exchange(m_texts[tag], {}); }

bool LogRecords::Contains(const std::string& part) const
{
    for (const auto& [tag, texts] : m_texts)
        for (const std::string& text : texts)
            if (text.find(part) != std::string::npos)
                return true;
    return false;
}
