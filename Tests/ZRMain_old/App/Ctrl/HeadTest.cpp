#include "Platform/Core/StringTable.h"
#include "Server/Features/Profile/ProfileFeature.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "Tests/ZRMain_old/App/Ctrl/CtrlTest.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserBadgeInfo.h"
#include "ZRMain_old/App/Ctrl/ZRBadgeIconCtrlHelper.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

namespace
{
// Heads of one colour, on an element of 100 × 80 in a black window.
class HeadTest : public CtrlTest
{
protected:
    static constexpr uint32_t red = 0xFFFF0000;
    static constexpr uint32_t blue = 0xFF0000FF;
    static constexpr uint32_t black = 0xFF000000;
    static constexpr POINT middle{50, 40};

    HeadTest()
    {
        element->SetSize(100, 80);
        element->Create(window);
        head.SetElement(element);
        web.Answer("/red/80", {.body = PlainPicture(red, 80)});
        web.Answer("/blue/80", {.body = PlainPicture(blue, 80)});
        web.Answer("/broken/80", {.body = "<html>Please sign in</html>"});
        KZSetString(u"URL_UserHead", u"platform", web.Url("/"));
    }

    bool Comes(uint32_t colour)
    {
        return TurnUntil(loop, [&] { return person.GetPixel(middle) == colour; });
    }

    HttpReceiver web;
    const ComPtr<IQVImage> element = Make<IQVImage>();
    ZRHeadCtrlHelper head;
};
} // namespace

TEST_F(HeadTest, IsRoundAndInTheMiddle)
{
    head.SetHead(1, u"red", 60, false);
    const uint32_t standIn = person.GetPixel(middle);
    EXPECT_NE(standIn, black);
    EXPECT_NE(standIn, red);
    ASSERT_TRUE(Comes(red));
    EXPECT_EQ(person.GetPixel({22, 40}), red);
    EXPECT_EQ(person.GetPixel({18, 40}), black);
    EXPECT_EQ(person.GetPixel({23, 13}), black) << "the corner of the picture";

    head.SetHead(1, u"red", 60, true);
    EXPECT_EQ(person.GetPixel(middle), red) << "a picture that was fetched before is there at once";
    EXPECT_NE(person.GetPixel({50, 1}), black) << "the frame";
}

TEST_F(HeadTest, IsComposedOnlyWhenItIsAnother)
{
    struct Counting : ZRHeadCtrlHelperBase
    {
        TexturePtr Compose(const TexturePtr& picture) override
        {
            return ++count, ZRHeadCtrlHelperBase::Compose(picture);
        }
        int count = 0;
    } counting;
    counting.SetElement(element);
    counting.SetHead(1, u"red", 60, false);
    counting.SetHead(1, u"red", 60, false);
    ASSERT_TRUE(Comes(red));
    counting.SetHead(1, u"red", 60, false);
    EXPECT_EQ(counting.count, 2) << "the stand-in and the picture";
    counting.SetRingedHead(1, u"red", 60);
    EXPECT_EQ(counting.count, 3);
}

TEST_F(HeadTest, OfSomebodyWhoHasLeftDoesNotComeAnyMore)
{
    web.Hold(true);
    head.SetHead(1, u"red", 60, false);
    const uint32_t standIn = person.GetPixel(middle);
    ASSERT_TRUE(TurnUntil(loop, [&] { return web.Requests().size() == 1; }));
    head.SetHead(1, u"", 60, false);
    web.Hold(false);
    head.SetHead(1, u"blue", 60, false);
    EXPECT_EQ(person.GetPixel(middle), standIn);
    ASSERT_TRUE(Comes(blue));
}

TEST_F(HeadTest, WhatIsNoPictureIsFetchedAnewTheNextTimeAndNotInALoop)
{
    const auto idle = [] { return !CKZHttpDownload::IsAnyRunning(); };
    head.SetHead(2, u"broken", 60, false);
    const uint32_t standIn = person.GetPixel(middle);
    for (int time = 0; time < 5; ++time)
    {
        ASSERT_TRUE(TurnUntil(loop, idle));
        EXPECT_EQ(person.GetPixel(middle), standIn);
        head.SetHead(2, u"broken", 60, false);
    }
    Clock::Advance(0);
    EXPECT_EQ(web.Requests().size(), 1u);
    web.Answer("/broken/80", {.body = PlainPicture(blue, 80)});
    Clock::Advance(1000);
    EXPECT_TRUE(Comes(blue));
}

TEST_F(HeadTest, ADefaultPictureNeverCoversTheOneThatHasCome)
{
    const std::u16string file = folder.path + u"/default.png";
    FS::WriteFile(file, PlainPicture(blue, 80));
    NetImageCtrlHelper picture;
    picture.SetElement(element);
    picture.SetDefaultImage(file);
    picture.SetImageUrl(web.Url("/red/80"));
    EXPECT_EQ(person.GetPixel(middle), blue);
    ASSERT_TRUE(Comes(red));
    picture.SetDefaultImage(file, true);
    EXPECT_EQ(person.GetPixel(middle), red);

    picture.SetImageUrl(u"");
    picture.SetDefaultImage(file);
    EXPECT_EQ(person.GetPixel(middle), red) << "nothing new";
    picture.SetDefaultImage(file, true);
    EXPECT_EQ(person.GetPixel(middle), blue);
}

TEST_F(HeadTest, FollowsItsUser)
{
    auto& ann = roomServer.AddUser(2001, "Ann", mavu::love::GENDER_FEMALE);
    ann.profile.set_avatar("red");
    const auto user = ZRUtil::Kernel::GetUser(2001);
    head.SetUser(user, 60, false);
    ASSERT_TRUE(TurnUntil(loop,
                          [&]
                          {
                              Clock::Advance(1000);
                              return person.GetPixel(middle) == red;
                          }));
}

TEST_F(HeadTest, ABadgeLearnsWhereItsPictureLies)
{
    auto& known = *roomServer.Get<Server::ProfileFeature>().properties.add_badge_items();
    known.set_badge_id(3);
    known.set_badge_level(1);
    known.set_badge_pic("/red");
    const auto users = Util::Core::GetService<IZRUserMgr>();
    users->GetPropertyList();
    Clock::Advance(10);
    KZSetString(u"URL_BadgeServer", u"platform", web.Url(""));
    web.Answer("/mv_badge/0/mvbadge/red/54", {.body = PlainPicture(red, 80)});

    mavu::love::UserBadgeInfo worn;
    worn.set_badge_id(3);
    worn.set_badge_level(1);
    const auto badge = Make<ZRUserBadgeInfo>();
    badge->Load(self, worn);
    ZRBadgeIconCtrlHelper icon;
    icon.SetElement(element);
    icon.SetBadge(badge, 54);
    ASSERT_TRUE(Comes(red));
    EXPECT_NE(users->GetBadgeInfoById(3, 1)->GetIconPath(54), u"");

    worn.set_badge_id(4);
    badge->Load(self, worn);
    icon.SetBadge(badge, 54);
    EXPECT_EQ(person.GetPixel(middle), red) << "nobody knows this one";
}
