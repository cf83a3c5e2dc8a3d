#include "Platform/Gui/IQVAnimation.h"

#include "Platform/Core/Paths.h"
#include "Platform/Core/Timer.h"
#include "Platform/Graphics/Private/TextureData.h"
#include "Platform/Gui/Private/Painter.h"

#include <QDateTime>
#include <QFileInfo>

#include <algorithm>
#include <deque>

namespace
{
struct Frame
{
    std::unique_ptr<const Picture> picture;
    int32_t milliseconds;
};

// A moving picture as large as it is shown.
struct Clip
{
    struct Key
    {
        QString file;
        QDateTime written;
        QSize size;
        bool operator==(const Key&) const = default;
    };

    Key key;
    std::vector<Frame> frames; // none when the file is missing or no sound picture
};
using ClipPtr = std::shared_ptr<const Clip>;

std::vector<Frame> ReadFrames(std::u16string_view path, QSize size)
{
    std::vector<Frame> frames;
    for (const PictureFrame& frame : DecodeFrames(ReadPixelFile(path)))
    {
        // Files that give no time mean the usual one.
        constexpr int32_t shortest = 20;
        constexpr int32_t usual = 100;
        frames.push_back({std::make_unique<Picture>(Picture(frame.pixels).Draw(size)),
                          frame.milliseconds < shortest ? usual : frame.milliseconds});
    }
    return frames;
}

// The same few are played again and again, and to read one costs more than to play it.
ClipPtr LoadClip(std::u16string_view path, QSize size)
{
    constexpr size_t most = 12;
    constexpr qint64 largest = 1 << 20; // in bytes
    static std::deque<ClipPtr> latest;

    const QFileInfo file(QString::fromStdU16String(FS::ConvertToPureFile(path)));
    const Clip::Key key{file.filePath(), file.lastModified(), size};
    const auto known = std::ranges::find(latest, key, [](const ClipPtr& clip) { return clip->key; });
    if (known != latest.end())
        return *known;

    const auto clip = std::make_shared<const Clip>(key, ReadFrames(path, size));
    if (4 * qint64(size.width()) * size.height() * qint64(clip->frames.size()) <= largest)
        latest.push_back(clip);
    if (latest.size() > most)
        latest.pop_front();
    return clip;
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
    ClipPtr clip; // from the first drawing on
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
    m_animation->clip = nullptr;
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

// One that nobody sees stands still.
void IQVAnimation::Draw(QVPainter& painter)
{
    QVAnimationState& state = *m_animation;
    if (state.path.empty())
        return;
    if (!state.clip || state.clip->key.size != painter.Box().size())
        state.clip = LoadClip(state.path, painter.Box().size());
    const auto& frames = state.clip->frames;
    if (frames.empty())
        return;
    const Frame& frame = frames[state.current % frames.size()];
    PaintPicture(painter.Qt(), painter.Box(), *frame.picture);
    if (frames.size() > 1 && !std::exchange(state.isWaiting, true))
        state.timer.SetTimeout(uint64_t(frame.milliseconds));
}
