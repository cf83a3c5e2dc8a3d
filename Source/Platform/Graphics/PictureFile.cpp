#include "Platform/Graphics/PictureFile.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Graphics/Private/Emoji.h"
#include "Platform/Graphics/Private/TextureData.h"

#include <QFileInfo>

PictureFile PictureFile::Load(std::u16string_view path)
{
    constexpr qint64 markSize = 12;
    QFile file(QString::fromStdU16String(FS::ConvertToPureFile(path)));
    const bool isGif = QFileInfo(file).isFile() && file.open(QIODevice::ReadOnly) &&
                       FindPixelFormat(file.peek(markSize)) == "gif";
    PictureFile loaded;
    if (isGif)
    {
        PixelFile gif = LoadPixelFile(path);
        for (PictureFrame& frame : gif.frames)
            loaded.frames.push_back(
                {MakeTexture(std::make_shared<Picture>(std::move(frame.pixels))), frame.milliseconds});
        if (!loaded.frames.empty())
            loaded.gif = gif.content.toStdString();
    }
    else if (const TexturePtr still = MakeTexture(Picture::Load(path)))
        loaded.frames.push_back({still, 0});
    return loaded;
}

bool PictureFile::Exists(std::u16string_view path)
{
    return FS::IsFileExist(path) || !Emoji::StandingFor(FS::ConvertToPureFile(path)).empty();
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
