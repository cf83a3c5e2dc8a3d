#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Keys.h"
#include "Tests/Fixtures/FeatureTest.h"

namespace
{
class TabKeyTest : public FeatureTest
{
protected:
    // Null when neither the element nor anything in it has the keys.
    static ComPtr<IQVElement> FindFocus(const ComPtr<IQVElement>& element)
    {
        if (element->HasFocus())
            return element;
        for (const auto& child : element->GetChildren())
            if (const auto found = FindFocus(child))
                return found;
        return nullptr;
    }
    std::vector<uint32_t> Look(const ComPtr<IQVElement>& element)
    {
        const RECT place = element->GetRectInWindow();
        std::vector<uint32_t> pixels;
        for (int32_t y = place.top; y < place.bottom; ++y)
            for (int32_t x = place.left; x < place.right; ++x)
                pixels.push_back(person.GetPixel({x, y}));
        return pixels;
    }
};
} // namespace

TEST_F(TabKeyTest, AGuestWhoChoosesSeesWhichButtonHasTheKeys)
{
    FillRoom();
    serverRoom.StandUp(hostUid + 5);
    roomServer.Enter(me, serverRoom);
    serverRoom.Sit(self, 5);
    serverRoom.SetStage(mavu::love::STAGE_SELECT);
    Enter();
    Turn(5000);
    AwaitDownloads();

    std::vector<ComPtr<IQVElement>> stops;
    do
    {
        person.Key(QVKey::Tab);
        stops.push_back(FindFocus(hostWindow));
        ASSERT_TRUE(stops.back());
        if (!Query<IQVButton>(stops.back()))
            continue;
        const auto focused = Look(stops.back());
        person.Key(QVKey::Tab);
        EXPECT_TRUE(Look(stops.back()) != focused) << Util::Convert::Utf8FromWS(stops.back()->GetName());
        person.Key(QVKey::Tab, QVMessage::Shift);
    } while (std::ranges::count(stops, stops.back()) == 1);
    EXPECT_EQ(std::ranges::count(stops, u"chooseLover", &IQVElement::GetName), 4);
}
