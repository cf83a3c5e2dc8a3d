#pragma once

#include "Platform/Com/Types.h"

#include <memory>

// Runs one HTTP transfer at a time: a download, or an upload with its answer. Every transfer that starts ends
// with one call of the handler, from the loop, unless it is cancelled; a new transfer cancels the one before.
// The handler may start the next transfer, or destroy this object.
//
//     CKZHttpDownload m_download{[this](uint32_t code) { OnDownloadComplete(code); }};
class CKZHttpDownload
{
public:
    // The code is `complete`, `broken`, or the HTTP status of an answer that is not the one asked for: 400 or
    // more, and for a download all but 200.
    using OnDownloadComplete = std::function<void(uint32_t code)>;
    static constexpr uint32_t complete = 0;
    static constexpr uint32_t broken = 2; // no answer, or not all of it, or no room for it
    // A longer answer counts as broken.
    static constexpr int64_t mostBytes = 32 << 20;

    explicit CKZHttpDownload(OnDownloadComplete onComplete);
    ~CKZHttpDownload();
    CKZHttpDownload(const CKZHttpDownload&) = delete;
    CKZHttpDownload& operator=(const CKZHttpDownload&) = delete;

    // Into a temporary file. Download, DownloadToBuffer and UploadFormData tell whether the transfer has
    // started.
    bool Download(std::u16string_view url);
    // Into memory, with one more request header.
    bool DownloadToBuffer(std::u16string_view url, std::string_view header, std::string_view value);
    // Sends the file as one field of a form; the answer goes into a temporary file.
    bool UploadFormData(std::u16string_view url, std::string_view fileField, std::u16string_view path);
    // A text field of the next upload, in order.
    void AddFormData(std::string_view name, std::u16string_view value);

    void CancelDownload();
    bool IsRunning() const;
    // Whether any transfer of the process is running.
    static bool IsAnyRunning();

    // The result of the last transfer. The next transfer deletes the file, unless it was moved away.
    std::u16string GetDownloadedFilePath() const;
    bool MoveDownloadFile(std::u16string_view target);
    const std::string& GetBuffer() const;

private:
    struct State;
    std::unique_ptr<State> m_state;
};
