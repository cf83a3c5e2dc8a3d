#include "Platform/Gui/IQVAnimation.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Timer.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Private/Painter.h"

struct QVAnimationState
{
    struct Frame
    {
        std::unique_ptr<Picture> picture;
        int32_t milliseconds;
    };

    void ShowNext()
    {
        isWaiting = false;
        current = (current + 1) % frames.size();
        element.Redraw();
    }

    IQVElement& element;
    std::vector<Frame> frames;
    size_t current = 0;
    bool isWaiting = false; // for the next frame
    CKZTimerCallbackPtr timer{[this](uint32_t) { ShowNext(); }};
};

IQVAnimation::IQVAnimation() : m_animation(new QVAnimationState{*this}) {}
IQVAnimation::~IQVAnimation() = default;

void IQVAnimation::Load(std::u16string_view path)
{
    m_animation->timer.Erase();
    m_animation->isWaiting = false;
    m_animation->frames.clear();
    m_animation->current = 0;
    const std::string content = path.empty() ? std::string() : FS::ReadFile(path).value_or("");
    for (const auto& frame : DecodeFrames(QByteArray::fromStdString(content)))
    {
        // Files that give no time mean the usual one.
        constexpr int32_t shortest = 20;
        constexpr int32_t usual = 100;
        const int32_t milliseconds = frame.milliseconds < shortest ? usual : frame.milliseconds;
        m_animation->frames.push_back({std::make_unique<Picture>(frame.pixels), milliseconds});
    }
    Redraw();
}

bool IQVAnimation::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name != "picture")
        return IQVControl::SetAttribute(name, value);
    Load(value);
    return true;
}

// One that nobody sees stands still.
void IQVAnimation::Draw(QVPainter& painter)
{
    if (m_animation->frames.empty())
        return;
    const auto& frame = m_animation->frames[m_animation->current];
    PaintPicture(painter.Qt(), painter.Box(), *frame.picture);
    if (m_animation->frames.size() > 1 && !std::exchange(m_animation->isWaiting, true))
        m_animation->timer.SetTimeout(uint64_t(frame.milliseconds));
}
