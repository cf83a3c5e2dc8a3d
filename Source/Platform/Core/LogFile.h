#pragma once

#include "Platform/Core/Log.h"

#include <fstream>
#include <mutex>

// Writes the log to files while it lives: one for each day, in Corvane\Logs below the application data, where
// the log upload looks for them. Details stay out, and the oldest files go.
class CKZLogFile
{
public:
    CKZLogFile();
    ~CKZLogFile();
    CKZLogFile(const CKZLogFile&) = delete;
    CKZLogFile& operator=(const CKZLogFile&) = delete;

private:
    void Write(const tagLogObj& record);
    void Open(const std::u16string& day);

    std::mutex m_lock;
    std::u16string m_day;
    std::ofstream m_file;
    std::function<void()> m_stop;
};
