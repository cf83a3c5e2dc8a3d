#include "VUdod/Base/Util/WeakComRef.h"

#include <gtest/gtest.h>

namespace
{
struct IPage : IWeakableComObj
{
    using Base = IWeakableComObj;
    static constexpr GUID iid = "{33333333-0000-0000-0000-000000000001}"_guid;
};

struct Page final : ComClass<IWeakableComObjImpl<IPage>>
{
    explicit Page(std::function<void()> atEnd = [] {}) : atEnd(std::move(atEnd)) {}
    ~Page() override { atEnd(); }
    std::function<void()> atEnd;
};
} // namespace

TEST(WeakReferences, TurnEmptyBeforeTheirObjectDies)
{
    WeakPtr<IPage> weak;
    bool seenAtEnd = true;
    auto page = Make<Page>([&] { seenAtEnd = weak.Lock(); });
    weak = page.Get();
    EXPECT_EQ(page->GetWeakRef().Get(), page->GetWeakRef().Get());
    EXPECT_EQ(weak.Lock().Get(), page.Get());
    page = nullptr;
    EXPECT_FALSE(seenAtEnd);
    EXPECT_FALSE(weak.Lock());
}

TEST(WeakReferences, AskedForInADestructorAreEmpty)
{
    WeakPtr<IPage> late;
    Page* self = nullptr;
    auto page = Make<Page>([&] { late = self; });
    self = page.Get();
    page = nullptr;
    EXPECT_FALSE(late.Lock());
}

TEST(WeakReferences, GiveNothingForAnInterfaceThatTheObjectLacks)
{
    const auto page = Make<Page>();
    EXPECT_FALSE(WeakPtr<IWeakComRef>(page.Get()).Lock());
    EXPECT_FALSE(WeakPtr<IPage>().Lock());
}
