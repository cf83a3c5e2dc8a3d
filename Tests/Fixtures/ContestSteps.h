#pragma once

#include "Platform/Core/Clock.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVListView.h"
#include "Tests/Fixtures/GiftStrip.h"

// Gives gifts, and reads what they change on the big screen: the two rankings and the contest.
//
//     roomServer.Get<Server::ContestFeature>().Start(serverRoom);
//     ContestSteps steps{hostWindow, person};
//     steps.Give(u"2", u"1号");
//     EXPECT_THAT(steps.Ranking(steps.charm), ElementsAre("Ann 5"));
//     EXPECT_THAT(steps.Ranking(steps.wealth), ElementsAre("Self 5"));
//     EXPECT_EQ(steps.Contest(), "5 00:03:00 0");
struct ContestSteps
{
    static constexpr std::u16string_view charm = u"BtnCharmRanking";
    static constexpr std::u16string_view wealth = u"BtnWealthRanking";

    // Gives one gift with that id to the seat with that label, by the gift strip.
    void Give(std::u16string_view giftId, std::u16string_view seat) const
    {
        const GiftStrip strip{window, person};
        strip.Choose(u"Gift", giftId);
        strip.Choose(u"SendTo", seat);
        person.Click(u"GiveAway");
        Clock::Advance(20);
    }

    void PointAt(std::u16string_view tab) const
    {
        person.Move(person.Find(tab));
        Clock::Advance(20);
    }
    // The ranking that has dropped down; null when there is none.
    ComPtr<IQVElement> OpenList() const
    {
        for (const auto& child : person.Find(u"GiftScreenContainer")->GetChildren())
            if (child->GetName() == u"RankingListCtrl" && !child->IsHidden())
                return child;
        return nullptr;
    }
    ComPtr<IQVListView> Rows() const { return OpenList()->FindByName<IQVListView>(u"RankingListView"); }
    // Points at the tab and reads its first five places, each as name and value.
    std::vector<std::string> Ranking(std::u16string_view tab) const
    {
        PointAt(tab);
        std::vector<std::string> places;
        for (int32_t row = 0; OpenList() && row < std::min(Rows()->GetItemCount(), 5); ++row)
            places.push_back(Read(Rows()->GetItemFrame(row), {u"name", u"money"}));
        return places;
    }

    // Own value, time left, the other side's value; "" while no contest is shown.
    std::string Contest() const
    {
        const auto frame = window->FindByName(u"PKFrame");
        return frame && !frame->IsHidden() ? Read(frame, {u"selfValue", u"leftTime", u"otherValue"}) : "";
    }

    static std::string Read(IQVElement* around, std::initializer_list<std::u16string_view> labels)
    {
        std::u16string texts;
        for (const auto label : labels)
            texts += u" " + around->FindByName<IQVLabel>(label)->GetText();
        return Util::Convert::Utf8FromWS(texts.substr(1));
    }

    ComPtr<IQVWin> window;
    GuiDriver& person;
};
