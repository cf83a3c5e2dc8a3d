#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

// Collects the texts of all log records while it lives, by their tags.
class LogRecords
{
public:
    LogRecords();
    ~LogRecords() { m_stop(); }
    LogRecords(const LogRecords&) = delete;
    LogRecords& operator=(const LogRecords&) = delete;

    void Clear() { m_texts.clear(); }
    // The texts of one tag since the last call.
    std::vector<std::string> Take(const std::string& tag);
    // Whether any text that was not taken contains the part.
    bool Contains(const std::string& part) const;

private:
    std::map<std::string, std::vector<std::string>> m_texts;
    std::function<void()> m_stop;
};
