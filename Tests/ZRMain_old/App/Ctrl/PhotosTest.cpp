#include "Platform/Core/Files.h"
#include "Platform/Graphics/CxImage.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/System.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "VUdod/Base/Util/CachedHttpDownload.h"
#include "VUdod/Base/Util/ImageUrl.h"
#include "VUdod/Include/ZR/Core/IZRPhotoViewer.h"
#include "ZRMain_old/App/Ctrl/Photos/ImageWallCtrl.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
constexpr uint32_t red = 0xFFFF0000;
constexpr uint32_t blue = 0xFF0000FF;

class PhotosTest : public FeatureTest
{
protected:
    PhotosTest() : FeatureTest({.plugins = {}}) { Enter(); }

    // Addresses of photos that the server draws.
    static std::vector<std::u16string> Album(size_t count)
    {
        std::vector<std::u16string> urls;
        while (urls.size() < count)
            urls.push_back(ZRUtil::Kernel::MakeUserPicUrl(Format(u"photo%u", urls.size()), 120));
        return urls;
    }
    // The address of a photo that has been fetched before: red, with a blue square in its middle.
    static std::u16string Fetched(SIZE size)
    {
        CxImage photo(size.cx, size.cy);
        for (int32_t y = 0; y < size.cy; ++y)
            for (int32_t x = 0; x < size.cx; ++x)
                photo.Row(y)[size_t(x)] = std::abs(2 * x - size.cx) <= size.cy ? blue : red;
        const std::u16string url = Format(u"http://photos.invalid/%dx%d", size.cx, size.cy);
        FS::WriteFile(CachedHttpDownload::GetCachePath(url), photo.Encode(CxImage::Format::Bmp));
        return url;
    }
};

class ImageWallTest : public PhotosTest
{
protected:
    ImageWallTest()
    {
        wall->Create(window);
        wall->SetAnchor(u"CENTER");
        wall->SetImageClickCallback([this](size_t index) { told.push_back(std::to_string(index)); });
        wall->SetDeleteCallback([this](size_t index) { told.push_back("-" + std::to_string(index)); });
        wall->SetAddCallback([this] { told.push_back("+"); });
    }

    // Clicks every place of every page: "+ 0 1 | 2".
    std::string ClickThrough()
    {
        for (;; person.Click(u"PageNext"), told.push_back("|"))
        {
            const RECT place = wall->GetRectInWindow();
            for (int32_t x = place.left + 50; x < place.right; x += 100)
            {
                person.Move({x, place.top + 80});
                person.Press();
                person.Release();
            }
            if (!IsSeen(Find(u"PageNext")))
                break;
        }
        std::string all;
        for (const std::string& each : std::exchange(told, {}))
            all += (all.empty() ? "" : " ") + each;
        return all;
    }

    const ComPtr<ImageWallCtrl> wall = Make<ImageWallCtrl>();
    std::vector<std::string> told;
};

class ImageViewerTest : public PhotosTest
{
protected:
    void Show(int32_t index, const std::vector<std::u16string>& urls)
    {
        const auto list = Make<IKZArray>();
        for (const auto& url : urls)
            list->Append(url);
        Util::Core::GetService<IZRPhotoViewer>()->Show(index, list);
    }
};
} // namespace

TEST_F(ImageWallTest, PagesReachEveryPhotoOnce)
{
    const struct
    {
        int32_t width;
        uint32_t cells;
        bool withAddCell;
        size_t photos;
        const char* clicked;
    } cases[] = {{500, 5, true, 3, "+ 0 1 2"},
                 {500, 5, true, 6, "+ 0 1 2 3 | 4 5"},
                 {300, 3, false, 7, "0 1 2 | 3 4 5 | 6"},
                 {300, 3, false, 3, "0 1 2"},
                 {500, 2, false, 5, "0 1 | 2 3 | 4"},
                 {90, 3, false, 3, "0 | 1 | 2"},
                 {500, 0, true, 9, "+"}};
    for (const auto& [width, cells, withAddCell, photos, clicked] : cases)
    {
        wall->SetSize(width, 100);
        ASSERT_EQ(wall->SetCellLayout(cells, 100, withAddCell), S_OK);
        wall->SetImageList(Album(photos));
        EXPECT_FALSE(IsSeen(Find(u"PagePrev")));
        EXPECT_EQ(wall->SetCellLayout(1, 1, false), S_FALSE);
        EXPECT_EQ(wall->SetCellLayout(5, 0, false), S_FALSE);
        EXPECT_EQ(ClickThrough(), clicked);
        while (IsSeen(Find(u"PagePrev")))
            person.Click(u"PagePrev");
        EXPECT_EQ(ClickThrough(), clicked) << "after paging back";
    }
}

TEST_F(ImageWallTest, FetchesOnlyWhatIsInSightAndTellsWhatIsToBeDeleted)
{
    wall->SetSize(500, 100);
    wall->SetCellLayout(5, 100, true);
    wall->SetImageList(Album(20));
    person.Click(u"PageNext");
    wall->ShowDeleteButtons(true);
    person.Click(u"deletebtn");
    EXPECT_THAT(told, ElementsAre("-4"));
    EXPECT_TRUE(IsSeen(Find(u"bg"))) << "under the pointer";
    AwaitDownloads();
    EXPECT_EQ(log.Take("ImageWallCtrl").size(), 5u);

    person.Click(u"PagePrev");
    LeavePicture("Photos-wall");
    wall->SetImageList({Album(30).back()});
    wall->Destroy();
    EXPECT_FALSE(CKZHttpDownload::IsAnyRunning());
}

TEST_F(ImageWallTest, DeletesNoPhotoThatHasJustComeUnderThePointer)
{
    wall->SetSize(500, 100);
    wall->SetCellLayout(5, 100, false);
    wall->ShowDeleteButtons(true);
    std::vector<std::u16string> photos = Album(3);
    wall->SetImageList(photos);
    Clock::Advance(1000);
    person.pause = 0; // the test itself moves the clock
    photos.insert(photos.begin(), Album(4).back());
    wall->SetImageList(photos);
    Clock::Advance(reactionTime - 1);
    person.Click(u"deletebtn");
    EXPECT_THAT(told, IsEmpty());
    Clock::Advance(1000);
    person.Click(u"deletebtn");
    EXPECT_THAT(told, ElementsAre("-0"));
}

TEST_F(ImageWallTest, CutsAWidePhotoInsteadOfSqueezingIt)
{
    wall->SetSize(300, 100);
    wall->SetCellLayout(3, 100, false);
    wall->SetImageList({Fetched({360, 120})});
    const RECT image = wall->FindByName(u"image")->GetRectInWindow();
    EXPECT_EQ(person.GetPixel({image.left + 4, image.top + 50}), blue);
    EXPECT_NE(person.GetPixel({image.left, image.top}), blue) << "its corners are round";
}

TEST_F(ImageViewerTest, TakesTheSizeOfEachPhoto)
{
    const std::u16string broken = u"http://photos.invalid/broken";
    FS::WriteFile(CachedHttpDownload::GetCachePath(broken), "no picture");
    Show(0, {Fetched({1600, 1200}), Fetched({1200, 1600}), Fetched({640, 480}), Fetched({800, 800}), broken});
    const auto viewer = person.GetPopup();
    ASSERT_TRUE(viewer);
    GuiDriver hand(viewer);
    EXPECT_FALSE(IsSeen(hand.Find(u"PagePrev")));
    for (const SIZE size : {SIZE{860, 660}, {660, 860}, {700, 540}, {860, 860}})
    {
        EXPECT_EQ(viewer->GetSize(), size);
        hand.Click(u"PageNext");
    }
    EXPECT_EQ(viewer->GetSize(), (SIZE{400, 400}));
    EXPECT_FALSE(IsSeen(hand.Find(u"PageNext")));
    hand.Click(u"PagePrev");
    EXPECT_EQ(viewer->GetSize(), (SIZE{860, 860}));
}

TEST_F(ImageViewerTest, StaysWhenItCameUnderADoubleClick)
{
    const std::u16string photo = Fetched({800, 800});
    const auto wall = Make<ImageWallCtrl>();
    wall->Create(window);
    wall->SetAnchor(u"CENTER");
    wall->SetSize(100, 100);
    wall->SetCellLayout(1, 100, false);
    wall->SetImageList({photo});
    wall->SetImageClickCallback([&](size_t) { Show(0, {photo}); });
    person.DoubleClick(wall->FindByName(u"image"));
    EXPECT_TRUE(person.GetPopup() && person.GetPopup()->IsShown());
}

TEST_F(ImageViewerTest, AppearsWithItsPhotoAndStaysAwayOnceHidden)
{
    const auto album = Album(9);
    Show(0, {});
    Show(0, {Util::Convert::WSFromUtf8(roomServer.web.Url("/missing"))});
    AwaitDownloads();
    EXPECT_FALSE(person.GetPopup());

    int32_t index = 0;
    for (const std::u16string_view how : {u"closebtn", u"image", u"Escape"})
    {
        Show(index += 2, album);
        EXPECT_FALSE(person.GetPopup() && person.GetPopup()->IsShown());
        AwaitDownloads();
        const auto viewer = person.GetPopup();
        ASSERT_TRUE(viewer && viewer->IsShown());
        GuiDriver hand(viewer);
        hand.Click(u"PageNext");
        how == u"Escape" ? hand.Key(QVKey::Escape) : hand.Click(how);
        AwaitDownloads();
        EXPECT_FALSE(viewer->IsShown());
    }
}
