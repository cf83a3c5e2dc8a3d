#include "Platform/Graphics/Photo.h"

#include "Platform/Core/DownloadCache.h"
#include "Platform/Core/Files.h"
#include "Platform/Graphics/IQVImageObject.h"
#include "Platform/Graphics/PictureFile.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "Tests/Platform/OwnFolder.h"

#include <QBuffer>
#include <QFile>
#include <QImage>
#include <gtest/gtest.h>

#include <fstream>

using namespace std::string_literals;

namespace
{
std::string Encoded(const QImage& picture, const char* format)
{
    QBuffer buffer;
    picture.save(&buffer, format, 95);
    return buffer.data().toStdString();
}

QImage Plain(int width, int height, QColor colour, QImage::Format format = QImage::Format_RGB32)
{
    QImage picture(width, height, format);
    picture.fill(colour);
    return picture;
}

// The first half of a file.
std::string HalfOfNoise(const char* format)
{
    QImage noise(300, 300, QImage::Format_RGB32);
    std::generate_n(noise.bits(), noise.sizeInBytes(),
                    [seed = 1u]() mutable { return uchar((seed *= 69069) >> 24); });
    const std::string whole = Encoded(noise, format);
    return whole.substr(0, whole.size() / 2);
}

std::string Segment(char marker, const std::string& content)
{
    const size_t length = content.size() + 2;
    return "\xFF"s + marker + char(length >> 8) + char(length) + content;
}

// Every channel is 128 everywhere, which takes two bits for each block of 8 × 8.
std::string FlatJpeg(int width, int height, char channels)
{
    std::string frame{8, char(height >> 8), char(height), char(width >> 8), char(width), channels};
    std::string scan{channels};
    for (char channel = 1; channel <= channels; ++channel)
    {
        frame += {channel, 0x11, 0};
        scan += {channel, 0};
    }
    const std::string oneCode = "\1"s + std::string(16, 0);
    const size_t blocks = std::min<size_t>(size_t((width + 7) / 8) * size_t((height + 7) / 8), 1'000'000);
    return "\xFF\xD8" + Segment('\xDB', "\0"s + std::string(64, 1)) + Segment('\xC0', frame) +
           Segment('\xC4', "\0"s + oneCode + "\x10" + oneCode) + Segment('\xDA', scan + "\0\x3F\0"s) +
           std::string((blocks * size_t(channels) + 3) / 4, 0) + "\xFF\xD9";
}

std::string WithOrientation(const std::string& jpeg, char orientation)
{
    const std::string mark =
        "Exif\0\0MM\0*\0\0\0\x08\0\1\x01\x12\0\3\0\0\0\1\0"s + orientation + "\0\0\0\0\0\0"s;
    return jpeg.substr(0, 2) + Segment('\xE1', mark) + jpeg.substr(2);
}

// The memory that reading one picture may take, in bytes.
#ifdef __SANITIZE_ADDRESS__
constexpr size_t enoughMemory = 700 << 20; // the sanitizer keeps freed memory for a while
#else
constexpr size_t enoughMemory = 400 << 20;
#endif

// The most memory that the process has had since the last call, in bytes.
size_t TakePeakMemory()
{
    std::ifstream status("/proc/self/status");
    std::string word;
    size_t kilobytes = 0;
    while (status >> word && word != "VmHWM:")
        ;
    status >> kilobytes;
    std::ofstream("/proc/self/clear_refs") << 5;
    return kilobytes << 10;
}

bool IsNear(uint32_t pixel, uint32_t colour)
{
    return std::ranges::all_of(
        std::array{0, 8, 16, 24},
        [=](int shift) { return std::abs(int(pixel >> shift & 255) - int(colour >> shift & 255)) < 12; });
}
} // namespace

TEST(Photo, AnyFileIsShownRightlyOrRefused)
{
    const OwnFolder folder;
    const std::u16string file = folder.path + u"/picture.png";
    const struct
    {
        const char* what;
        std::string content;
        SIZE size = {}; // none: refused
        uint32_t colour = 0;
        qint64 filledUpTo = 0;
    } cases[] = {
        {"nothing", ""},
        {"a cut JPEG", HalfOfNoise("jpeg")},
        {"a cut JPEG with a whole preview",
         "\xFF\xD8" + Segment('\xE1', FlatJpeg(8, 8, 1)) + HalfOfNoise("jpeg").substr(2)},
        {"a cut PNG", HalfOfNoise("png")},
        {"a gigabyte of rubbish", "rubbish", {}, 0, 1 << 30},
        {"the same behind a mark", "\xFF\xD8\xFF", {}, 0, 1 << 30},
        {"behind that of a GIF", "GIF89a", {}, 0, 1 << 30},
        {"a claim of 60,000 × 60,000", FlatJpeg(60'000, 60'000, 3)},
        {"a claim of 16,000 × 16,000", FlatJpeg(16'000, 16'000, 3)},
        {"a dot, with a wrong ending", Encoded(Plain(1, 1, Qt::red), "jpeg"), {1, 1}, 0xFFFF0000},
        {"a line", Encoded(Plain(10'000, 1, Qt::blue), "png"), {10'000, 1}, 0xFF0000FF},
        {"CMYK", FlatJpeg(16, 8, 4), {16, 8}, 0xFF404040},
        {"16 bits", Encoded(Plain(4, 4, Qt::green, QImage::Format_RGBA64), "png"), {4, 4}, 0xFF00FF00},
        {"a moving GIF", std::string(twoFrames), {2, 1}, 0xFFFF0000},
        {"a GIF of dots on a large ground", LongGif(100, 2500), {1250, 1250}, 0xFFFFC0C0},
        {"transparent",
         Encoded(Plain(4, 4, Qt::transparent, QImage::Format_ARGB32), "png"),
         {4, 4},
         0xFFFFFFFF},
        {"48 megapixels", FlatJpeg(8000, 6000, 3), {2000, 1500}, 0xFF808080},
    };
    for (const auto& [what, content, size, colour, filledUpTo] : cases)
    {
        SCOPED_TRACE(what);
        FS::WriteFile(file, content);
        if (filledUpTo)
            QFile::resize(QString::fromStdU16String(file), filledUpTo);
        TakePeakMemory();
        const size_t before = TakePeakMemory();
        const CxImage photo = LoadPhoto(file);
        EXPECT_EQ(photo.Size(), size);
        EXPECT_TRUE(photo.IsEmpty() || IsNear(photo.Row(0)[0], colour)) << std::hex << photo.Row(0)[0];
        EXPECT_EQ(Make<IQVImageObject>()->Load(file), !photo.IsEmpty()) << "as a download";
        EXPECT_EQ(PictureFile::Load(file).frames.empty(), photo.IsEmpty()) << "in the chat";
        EXPECT_LT(TakePeakMemory(), before + enoughMemory);
    }
}

TEST(Photo, ABrokenDownloadIsFetchedAnew)
{
    const OwnFolder folder;
    const std::u16string file = FS::ConvertToPureFile(downloadCacheFolder) + u"/head";
    const std::tuple<const char*, std::string, bool> cases[] = {
        {"sound", PlainPicture(0xFFFF0000, 10), true},
        {"whole, but too large", FlatJpeg(16'000, 16'000, 3), true},
        {"whole, but too wide", Encoded(Plain(20'000, 1, Qt::red), "png"), true},
        {"a cut JPEG", HalfOfNoise("jpeg"), false},
        {"a cut PNG", HalfOfNoise("png"), false},
        {"a cut WebP", HalfOfNoise("webp"), false},
        {"a GIF without a frame", std::string(twoFrames.substr(0, 20)), false},
        {"nothing", "", false}};
    for (const auto& [what, content, stays] : cases)
    {
        FS::WriteFile(file, content);
        Make<IQVImageObject>()->Load(file);
        EXPECT_EQ(FS::IsFileExist(file), stays) << what;
    }
}

TEST(Photo, StandsUprightInAllEightOrientations)
{
    const OwnFolder folder;
    QImage picture = Plain(64, 32, Qt::blue);
    for (int y = 0; y < 16; ++y)
        std::fill_n(reinterpret_cast<uint32_t*>(picture.scanLine(y)), 16, 0xFFFF0000);
    // The place of the red corner, by the orientation.
    const POINT corners[] = {{0, 0}, {63, 0}, {63, 31}, {0, 31}, {0, 0}, {31, 0}, {31, 63}, {0, 63}};
    for (char orientation = 1; orientation <= 8; ++orientation)
    {
        FS::WriteFile(folder.path + u"/photo", WithOrientation(Encoded(picture, "jpeg"), orientation));
        const CxImage photo = LoadPhoto(folder.path + u"/photo");
        const POINT corner = corners[orientation - 1];
        ASSERT_EQ(photo.Size(), (orientation < 5 ? SIZE{64, 32} : SIZE{32, 64})) << int(orientation);
        EXPECT_TRUE(IsNear(photo.Row(corner.y)[size_t(corner.x)], 0xFFFF0000)) << int(orientation);
        EXPECT_EQ(photo.Encode(CxImage::Format::Jpeg).find("Exif"), std::string::npos);
    }
}
