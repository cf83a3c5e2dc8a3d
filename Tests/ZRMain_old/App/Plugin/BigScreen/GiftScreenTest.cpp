#include "Tests/Fixtures/Heap.h"
#include "Tests/ZRMain_old/App/Plugin/BigScreen/BigScreenTest.h"

using testing::ElementsAre;

namespace
{
class GiftScreenTest : public BigScreenTest
{
protected:
    GiftScreenTest()
    {
        Enter();
        list = Query<IQVListView>(At(u"GiftMsgList"));
    }

    // The tests tell the gifts apart by their counts: 1, 2, 3 …
    void GiveMore(int gifts)
    {
        for (; gifts > 0; --gifts)
            Give(5, 1, ++m_given);
    }
    std::string LastInSight() { return Read(GiftRows().back()->FindByName(u"GiftNum")); }
    uint32_t MiddleOf(const ComPtr<IQVElement>& element)
    {
        const RECT place = element->GetRectInWindow();
        return person.GetPixel({(place.left + place.right) / 2, (place.top + place.bottom) / 2});
    }

    ComPtr<IQVListView> list;

private:
    uint32_t m_given = 0;
};

void Announce(const ZRPushedGift& gift) { Util::Core::FireExtensions(&IZRGiftEvt::OnPushGift, gift); }
} // namespace

TEST_F(GiftScreenTest, TellsWhoGaveWhomWhatButForTheFreeFlower)
{
    Announce({.giftId = FreeFlowerGiftId, .num = 1});
    EXPECT_TRUE(IsSeen(At(u"GiftScreen/Blank")));
    Give(5, 1, 10);
    Turn();
    EXPECT_FALSE(IsSeen(At(u"GiftScreen/Blank")));
    ASSERT_EQ(GiftRows().size(), 1u);
    for (const auto& [label, text] :
         {std::pair{u"Sender", Name(5)}, {u"Receiver", Name(1)}, {u"GiftNum", "×10"}})
    {
        EXPECT_EQ(Read(label), text);
        person.Move(At(label));
        Turn(600);
        EXPECT_EQ(Util::Convert::Utf8FromWS(person.GetTooltip()), text);
    }

    Announce({.giftId = 77, .num = 1, .picUrl = u""});
    AwaitDownloads();
    const auto rows = GiftRows();
    EXPECT_NE(MiddleOf(rows[0]->FindByName(u"GiftPic")), MiddleOf(rows[1]->FindByName(u"GiftPic")));
}

TEST_F(GiftScreenTest, ScrollsInThreeAtATimeOnceItIsFull)
{
    GiveMore(8);
    Turn();
    EXPECT_EQ(LastInSight(), "×8");
    EXPECT_EQ(list->GetScrollPos(), 0);

    GiveMore(5);
    Turn();
    EXPECT_EQ(list->GetItemCount(), 9);
    EXPECT_LT(list->GetScrollPos(), 8);
    EXPECT_THAT(Watch(1600, [this] { return list->GetItemCount(); }),
                ElementsAre(Change(500, 12), Change(1000, 13)));
    EXPECT_EQ(LastInSight(), "×13");
    Turn(5000);
    EXPECT_TRUE(IsStill());

    EXPECT_TRUE(IsSeen(list->GetScrollBar()));
    person.Wheel(list, 1);
    EXPECT_EQ(LastInSight(), "×11");
    for (const int32_t height : {1000, 720})
    {
        hostWindow->SetSize(1280, height);
        EXPECT_EQ(LastInSight(), "×13") << "at a height of " << height;
    }
}

TEST_F(GiftScreenTest, StaysSmallThroughTenThousandGifts)
{
    const std::u16string picture = Util::Core::GetService<IZRGift>()->GetGiftPicUrl(Server::Shop::candy);
    int32_t mostRows = 0;
    uint32_t count = 0;
    // Faster than they can be scrolled in.
    const auto flood = [&](uint32_t upTo)
    {
        while (count < upTo)
        {
            Announce({.sender = u"Somebody who gives a lot", .giftId = 1, .num = ++count, .picUrl = picture});
            Turn(20);
            mostRows = std::max(mostRows, list->GetItemCount());
        }
        AwaitDownloads();
        log.Clear();
        return HeapInUse();
    };
    const size_t before = flood(1000);
    EXPECT_LT(flood(10'000), before + 100'000);
    EXPECT_THAT(mostRows, testing::AllOf(testing::Gt(100), testing::Le(103)));
    Turn(20'000);
    EXPECT_EQ(LastInSight(), "×10000");
}
