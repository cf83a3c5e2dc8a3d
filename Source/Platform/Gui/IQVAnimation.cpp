#include "Platform/Gui/IQVAnimation.h"

#include "Platform/Core/Timer.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Private/Painter.h"

namespace
{
struct Frame
{
    std::unique_ptr<const Picture> picture;
    int32_t milliseconds;
};

// The frames, in the size in which they are shown. None when the file is missing or damaged.
std::vector<Frame> ReadFrames(std::u16string_view path, QSize size)
{
    std::vector<Frame> frames;
    for (const PictureFrame& frame : DecodeFrames(ReadPixelFile(path)))
    {
        // A frame with no time, or nearly none, is meant to be shown for the usual one.
        constexpr int32_t shortest = 20;
        constexpr int32_t usual = 100;
        frames.push_back({std::make_unique<Picture>(Picture(frame.pixels).Draw(size)),
                          frame.milliseconds < shortest ? usual : frame.milliseconds});
    }
    return frames;
}
} // namespace

struct QVAnimationState
{
    void ShowNext()
    {
        isWaiting = false;
        ++current;
        element.Redraw();
    }

    IQVElement& element;
    std::u16string path;
    QSize size; // of the frames, which are read when they are first drawn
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
    m_animation->path = path;
    m_animation->size = {};
    m_animation->frames.clear();
    m_animation->current = 0;
    Redraw();
}

bool IQVAnimation::SetAttribute(std::string_view name, std::u16string_view value)
{
    if (name != "picture")
        return IQVControl::SetAttribute(name, value);
    Load(value);
    return true;
}

// The timer for the next frame is set while drawing, so an animation that nobody sees stands still.
void IQVAnimation::Draw(QVPainter& painter)
{
    QVAnimationState& state = *m_animation;
    if (state.path.empty())
        return;
    if (const QSize size = painter.Box().size(); std::exchange(state.size, size) != size)
        state.frames = ReadFrames(state.path, size);
    const auto& frames = state.frames;
    if (frames.empty())
        return;
    const Frame& frame = frames[state.current % frames.size()];
    PaintPicture(painter.Qt(), painter.Box(), *frame.picture);
    if (frames.size() > 1 && !std::exchange(state.isWaiting, true))
        state.timer.SetTimeout(uint64_t(frame.milliseconds));
}
