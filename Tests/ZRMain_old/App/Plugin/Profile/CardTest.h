#pragma once

#include "Platform/Core/Files.h"
#include "Platform/Gui/IQVComboBox.h"
#include "Platform/Gui/IQVEdit.h"
#include "Platform/Windows/FileDialog.h"
#include "Server/Features/Adore/AdoreFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/WhileModal.h"
#include "ZRMain_old/App/ZRAppUtil.h"

// A room in which a person works with profile cards.
class CardTest : public FeatureTest
{
protected:
    explicit CardTest(FeatureSetup setup = {}) : FeatureTest(std::move(setup))
    {
        CKZFileDialog::SetChooser([this] { return std::exchange(nextFile, u""); });
    }
    ~CardTest() override { CKZFileDialog::SetChooser(nullptr); }

    // From now on, the hand works on the card that was opened last.
    void TakeCard()
    {
        const auto cards = Cards();
        ASSERT_FALSE(cards.empty());
        card = cards.back();
        hand.emplace(card);
        Turn(200);
    }
    void OpenCard(uint64_t uid)
    {
        ZRAppUtil::ShowProfileCard(center->GetPlugin(ZRPluginKey::Profile), uid);
        TakeCard();
    }
    std::vector<ComPtr<IQVWin>> Cards()
    {
        auto windows = person.GetOwned();
        if (window)
            std::ranges::copy(GuiDriver(window).GetOwned(), std::back_inserter(windows));
        std::erase_if(windows, [](const auto& each) { return each->GetName() != u"ProfileDetailWnd"; });
        return windows;
    }

    // The visible elements of that name on the card, from the top.
    template <class I = IQVElement>
    std::vector<ComPtr<I>> All(std::u16string_view name, IQVElement* parent = nullptr)
    {
        std::vector<ComPtr<I>> found;
        for (const auto& child : (parent ? parent : card.Get())->GetChildren())
        {
            if (child->IsHidden())
                continue;
            if (child->GetName() == name && Query<I>(child))
                found.push_back(Query<I>(child));
            std::ranges::copy(All<I>(name, child), std::back_inserter(found));
        }
        std::ranges::stable_sort(found, {}, [](const auto& each) { return each->GetScreenRect().top; });
        return found;
    }
    bool Shows(std::u16string_view name) { return !All(name).empty(); }
    // The visible texts of that name, joined by "|".
    std::string Texts(std::u16string_view name)
    {
        std::u16string texts;
        for (const auto& each : All<IQVText>(name))
            texts += (texts.empty() ? u"" : u"|") + each->GetText();
        return Util::Convert::Utf8FromWS(texts);
    }
    void Click(std::u16string_view name, size_t index = 0)
    {
        hand->Click(All(name).at(index));
        Turn();
    }
    // The pixel of the card's picture for a point of the element, which is in units.
    static POINT PixelOf(IQVElement* element, POINT units)
    {
        const RECT place = element->GetScreenRect();
        const RECT origin = element->GetOwnerWin()->GetScreenRect();
        return {place.left - origin.left + units.x * place.Width() / element->GetSize().cx,
                place.top - origin.top + units.y * place.Height() / element->GetSize().cy};
    }

    Server::AdoreFeature& adores = roomServer.Get<Server::AdoreFeature>();
    std::u16string nextFile; // what the file dialog answers
    ComPtr<IQVWin> card;
    std::optional<GuiDriver> hand;
};

template <class Base>
class AtBothDensities : public testing::WithParamInterface<int32_t>, public Base
{
protected:
    AtBothDensities() : Base({.percent = GetParam()}) {}
};
