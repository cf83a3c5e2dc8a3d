#pragma once

#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/Timer.h"

#include <deque>

// As the picture service numbers them.
enum class UploadType : uint32_t
{
    Head = 1,
    Photo = 2
};

// Sends the signed-in user's pictures to the picture service, one after the other.
class ZRUserUploader
{
public:
    // Once for each upload, from the loop: the key of the stored picture, or nothing after a failure.
    using OnUploaded = std::function<void(UploadType type, const std::string& fileId)>;

    explicit ZRUserUploader(OnUploaded onUploaded) : m_onUploaded(std::move(onUploaded)) {}

    void Upload(UploadType type, std::u16string_view path);

private:
    struct Task
    {
        UploadType type;
        std::u16string path;
    };

    void StartNext();
    bool Start(const Task& task);
    void Finish(const std::string& fileId);
    std::string ReadAnswer() const;

    const OnUploaded m_onUploaded;
    std::deque<Task> m_tasks; // the first is under way
    CKZHttpDownload m_transfer{[this](uint32_t code)
                               { Finish(code == CKZHttpDownload::complete ? ReadAnswer() : ""); }};
    CKZTimerCallbackPtr m_notStarted{[this](uint32_t) { Finish(""); }};
};
