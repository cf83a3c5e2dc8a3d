#include "Platform/Graphics/PictureFile.h"

#include "Platform/Core/Paths.h"
#include "Platform/Graphics/Private/TextureData.h"

#include <QFileInfo>

PictureFile PictureFile::Load(std::u16string_view path)
{
    constexpr qint64 markSize = 12;
    QFile file(QString::fromStdU16String(FS::ConvertToPureFile(path)));
    const QFileInfo facts(file);
    const QByteArray format = facts.isFile() && file.open(QIODevice::ReadOnly)
                                  ? FindPixelFormat(file.peek(markSize))
                                  : QByteArray();
    // What is no picture is not read: it may be huge, or a device that never ends.
    if (facts.exists() && format.isEmpty() && !(facts.isFile() && facts.suffix() == "svg"))
        return {};
    PictureFile loaded;
    if (format == "gif")
    {
        const QByteArray content = file.readAll();
        for (const PictureFrame& frame : DecodeFrames(content))
            loaded.frames.push_back(
                {MakeTexture(std::make_shared<Picture>(frame.pixels)), frame.milliseconds});
        if (!loaded.frames.empty())
            loaded.gif = content.toStdString();
    }
    else if (const TexturePtr still = MakeTexture(Picture::Load(path)))
        loaded.frames.push_back({still, 0});
    return loaded;
}

void PictureFile::Shrink(SIZE pixels)
{
    for (Frame& frame : frames)
        if (const auto& picture = frame.picture->picture; picture->Size().width() > pixels.cx)
            frame.picture = MakeTexture(std::make_shared<Picture>(picture->At({pixels.cx, pixels.cy})));
}

CxImage PictureFile::ToImage() const
{
    if (frames.empty())
        return {};
    const Picture& picture = *frames.front().picture->picture;
    return ToCxImage(picture.At(picture.Size()));
}
