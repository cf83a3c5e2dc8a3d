#include "Platform/Gui/IQVAnimation.h"

#include "Platform/Core/Timer.h"
#include "Platform/Graphics/Private/Picture.h"
#include "Platform/Gui/Private/Painter.h"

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
    QSize size; // for which the frames were read, when they were first drawn
    std::vector<PictureFrame> frames;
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
    {
        // Each frame keeps up to twice the detail that is seen, and none is kept enlarged.
        const qint64 mostPixels = std::max<qint64>(1, 4 * qint64(size.width()) * size.height());
        state.frames = LoadPixelFile(state.path, SIZE_MAX, mostPixels).frames;
    }
    const auto& frames = state.frames;
    if (frames.empty())
        return;
    const auto& [pixels, milliseconds] = frames[state.current % frames.size()];
    painter.Qt().setRenderHint(QPainter::SmoothPixmapTransform);
    painter.Qt().drawImage(painter.Box(), pixels);
    // Files that give a frame no time, or nearly none, mean the usual time.
    constexpr int32_t shortest = 20;
    constexpr uint64_t usual = 100;
    if (frames.size() > 1 && !std::exchange(state.isWaiting, true))
        state.timer.SetTimeout(milliseconds < shortest ? usual : uint64_t(milliseconds));
}
