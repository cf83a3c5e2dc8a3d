#pragma once

#include "Platform/Gui/IQVListView.h"
#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod/Base/Util/Text.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/BigScreen/ZRBigScreenPlugin.h"
#include "ZRMain_old/App/Plugin/Gift/ZRGiftPlugin.h"
#include "ZRMain_old/App/Plugin/VipSeats/ZRVipSeatsPlugin.h"

// A full room: women on the seats 1 to 4, men on 5 to 8. What the big screen shows is read as texts.
class BigScreenTest : public FeatureTest
{
protected:
    using Texts = std::vector<std::string>;

    // Seats and gifts give the big screen its size. Other features would bring animations and timers.
    static FeatureSetup AmongNeighbours()
    {
        return {.plugins = {PluginRow<ZRVipSeatsPlugin>(ZRPluginKey::VipSeats),
                            PluginRow<ZRBigScreenPlugin>(ZRPluginKey::BigScreen),
                            PluginRow<ZRGiftPlugin>(ZRPluginKey::Gift)}};
    }
    explicit BigScreenTest(FeatureSetup setup = AmongNeighbours()) : FeatureTest(std::move(setup))
    {
        FillRoom();
    }

    // --- At the server

    static uint64_t Uid(int32_t seatNo) { return hostUid + uint64_t(seatNo); }
    Server::User& Guest(int32_t seatNo) { return *roomServer.FindUser(Uid(seatNo)); }
    const std::string& Name(int32_t seatNo) { return Guest(seatNo).profile.name(); }
    std::string Couple(int32_t man, int32_t woman) { return Name(man) + " & " + Name(woman); }

    void SetStage(mavu::love::DATING_STAGE stage)
    {
        serverRoom.SetStage(stage);
        Turn();
    }
    // Only the guests on these seats may speak.
    void LetSpeak(const std::set<int32_t>& seats)
    {
        for (int32_t seatNo = 1; seatNo <= 8; ++seatNo)
            serverRoom.SetVoice(Uid(seatNo), seats.contains(seatNo));
        Turn();
    }
    void Match(int32_t man, int32_t woman)
    {
        serverRoom.SetLover(Uid(man), Uid(woman));
        serverRoom.SetLover(Uid(woman), Uid(man));
    }
    // Changes a guest's profile at the server, and lets the client fetch it.
    void EditProfile(int32_t seatNo, const std::function<void(mavu::love::UserInfo&)>& edit)
    {
        edit(Guest(seatNo).profile);
        Guest(seatNo).Touch();
        ZRUtil::Kernel::GetUser(Uid(seatNo))->ForceUpdate(ZRUserLevel::Full);
        Turn(profileTime);
    }
    void Give(int32_t from, int32_t to, uint32_t count = 1, uint32_t gift = Server::Shop::candy)
    {
        EXPECT_EQ(roomServer.Get<Server::GiftFeature>().Treat(Guest(from), Guest(to), gift, count), 0u);
    }

    // --- On the screen

    // "PKSubPage/maleItem/name": each somewhere inside the one before.
    ComPtr<IQVElement> At(std::u16string_view path)
    {
        ComPtr<IQVElement> element = Find(u"BigScreen");
        for (const auto& name : ZRUtil::Text::Split(path, u"/"))
            element = element ? element->FindByName(name) : nullptr;
        return element;
    }
    // "" if the element is not visible.
    static std::string Read(const ComPtr<IQVElement>& element)
    {
        return IsSeen(element) ? Util::Convert::Utf8FromWS(Query<IQVText>(element)->GetText()) : "";
    }
    std::string Read(std::u16string_view path) { return Read(At(path)); }

    // The names of the pages and sub-pages that are visible.
    std::string Page()
    {
        std::u16string seen;
        for (const auto name : {u"UnStartedPage", u"VipInfoSubPage", u"DialogSubPage", u"PKSubPage",
                                u"ChooseLoverPage", u"ShowResultPage"})
            if (IsSeen(At(name)))
                seen += name;
        return Util::Convert::Utf8FromWS(seen);
    }
    std::string LitStage()
    {
        std::string lit;
        for (const auto& section : At(u"InnerPanel")->GetChildren())
            if (section->FindByName(u"Light")->GetAlpha() == 255)
                lit += Read(section->FindByName(u"Title"));
        return lit;
    }
    // The couples of whom any part is visible on the stage.
    std::string CoupleOnStage()
    {
        std::string couples;
        for (const auto& item : At(u"AniContainer")->GetChildren())
            if (const auto man = item->FindByName(u"MaleLoverItem"); IsSeen(man) && man->GetRect().right > 0)
                couples += Read(man->FindByName(u"name")) + " & " +
                           Read(item->FindByName(u"FemaleLoverItem")->FindByName(u"name"));
        return couples;
    }
    Texts ListedCouples()
    {
        Texts couples;
        for (const auto& element : AllIn(At(u"ShowResultPage")))
            if (element->GetName() == u"LoverPairItem" && IsSeen(element))
                couples.push_back(Read(element->FindByName(u"maleName")) + " & " +
                                  Read(element->FindByName(u"femaleName")));
        return couples;
    }
    // The rows that are completely visible, from the top.
    std::vector<ComPtr<IQVElement>> GiftRows()
    {
        const auto list = At(u"GiftMsgList");
        auto rows = list->GetChildren();
        std::erase_if(rows,
                      [&](auto& row)
                      {
                          return !IsSeen(row->FindByName(u"Sender")) || row->GetRect().top < 0 ||
                                 row->GetRect().bottom > list->GetSize().cy;
                      });
        std::ranges::sort(rows, {}, [](auto& row) { return row->GetPos().y; });
        return rows;
    }

    static std::vector<ComPtr<IQVElement>> AllIn(const ComPtr<IQVElement>& parent)
    {
        auto all = parent ? parent->GetChildren() : std::vector<ComPtr<IQVElement>>();
        for (size_t i = 0; i < all.size(); ++i)
            for (const auto& child : all[i]->GetChildren())
                all.push_back(child);
        return all;
    }

    // --- Time

    static constexpr uint64_t profileTime = 500; // until a requested profile has come

    // Lets the time pass, and returns every change of what `look` returns, with its time. Each earlier step
    // of an animation may delay the times by a frame.
    template <class Look>
    auto Watch(int32_t milliseconds, Look look)
    {
        constexpr int32_t step = 5;
        std::vector<std::pair<int32_t, decltype(look())>> changes;
        auto last = look();
        for (int32_t time = step; time <= milliseconds; time += step)
        {
            Turn(step);
            if (auto now = look(); now != last)
                changes.emplace_back(time, last = now);
        }
        return changes;
    }
    template <class Value>
    static auto Change(int32_t time, Value value)
    {
        return testing::Pair(testing::AllOf(testing::Ge(time - 30), testing::Le(time + 60)), value);
    }
    // Whether no animation runs in the next seconds. Server and room may wake up now and then.
    bool IsStill()
    {
        std::set<uint64_t> wakeUps;
        const uint64_t end = Clock::Now64() + 3000;
        loop.PostDelayedTask([] {}, 3000);
        loop.RunUntil([&] { return *wakeUps.insert(Clock::Now64()).first >= end; });
        return wakeUps.size() < 12;
    }
};
