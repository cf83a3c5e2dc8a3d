#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/Private/StyleSheet.h"
#include "Tests/Fixtures/LogRecords.h"
#include "Tests/Platform/Gui/GuiTest.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::EndsWith;

namespace
{
// A control of a module, which a layout names by its class.
class SeatCtrl final : public IQVControl
{
public:
    static constexpr GUID clsid = "{2D1C9D0E-6E0B-4B0F-8C1E-0F3A5B7C9D11}"_guid;
    static inline std::u16string layout;

    HRESULT Create(IQVElement* parent, IKZData* data) override
    {
        IQVControl::Create(parent, data);
        return Util::QV::FillElementByXtml(layout, this);
    }
};

class LayoutTest : public GuiTest
{
protected:
    LogRecords records;
};
} // namespace

TEST_F(LayoutTest, SaysFileLineAndReasonOfWhatItCannotBuild)
{
    const auto build = [this](const std::string& nodes, std::u16string_view node = u"Page")
    { return Util::QV::CreateElementByXtml(WriteLayout(nodes, node)); };

    EXPECT_FALSE(build("<Frame name=\"Page\"/>", u"Other"));
    EXPECT_THAT(records.Take("QVLayout"), ElementsAre(EndsWith(".xml, line 1: no node Other")));
    EXPECT_FALSE(build("\n<Frame name=\"Page\">\n<Frame></Label>"));
    EXPECT_THAT(records.Take("Xml"), ElementsAre(testing::HasSubstr(".xml, line 3: ")));
    EXPECT_FALSE(Util::QV::CreateElementByXtml(u"platformxtml:NoSuchFile.xml|Page"));
    EXPECT_THAT(records.Take("Xml"), ElementsAre("platformxtml:NoSuchFile.xml cannot be read"));

    // What is only partly wrong is built as far as it goes.
    const auto page = build(R"(<Frame name="Page" size="100,50" colour="#fff">
                                   <Lable name="A"/>
                                   <Label name="B" size="wide"/>
                                   <Object class="{00000000-0000-0000-0000-000000000001}"/>
                               </Frame>)");
    ASSERT_TRUE(page);
    EXPECT_TRUE(page->FindByName<IQVLabel>(u"B"));
    EXPECT_THAT(records.Take("QVLayout"),
                ElementsAre(EndsWith("line 1: colour=\"#fff\" means nothing here"),
                            EndsWith("line 2: unknown tag Lable"),
                            EndsWith("line 3: size=\"wide\" means nothing here"),
                            EndsWith("line 4: no element of class {00000000-0000-0000-0000-000000000001}")));
}

TEST_F(LayoutTest, FindsTheNearestElementThatIsOfTheWantedKind)
{
    Show(
        R"(<Frame><Frame><Label name="Chat" text="deep"/></Frame><Frame name="Chat"/><Label name="Chat" text="near"/></Frame>)");
    EXPECT_EQ(Find<IQVLabel>(u"Chat")->GetText(), u"near");
    EXPECT_FALSE(Find<IQVButton>(u"Chat"));
    EXPECT_FALSE(Find(u"chat"));
}

TEST_F(LayoutTest, BuildsControlsOfTheModuleByTheirClass)
{
    const auto core = Make<KZCore>();
    core->AddClass(SeatCtrl::clsid, []
                   { return ComPtr<IUnknown>::Adopt(static_cast<IQVElement*>(Make<SeatCtrl>().Detach())); });
    SeatCtrl::layout =
        WriteLayout(R"(<Frame name="VipSeat" size="80,100"><Label name="nick"/></Frame>)", u"VipSeat");
    Show(R"(<Object class="{2D1C9D0E-6E0B-4B0F-8C1E-0F3A5B7C9D11}" name="seat_1_0" pos="10,10"/>)");
    const auto seat = Find(u"seat_1_0");
    ASSERT_TRUE(seat);
    EXPECT_EQ(seat->GetRect(), (RECT{10, 10, 90, 110})) << "the page places it, its own layout fills it";
    EXPECT_TRUE(seat->FindByName(u"nick"));
}

TEST_F(LayoutTest, BuildsEveryExampleOfItsDescription)
{
    const auto core = Make<KZCore>();
    core->AddClass(
        "{7CCF7F24-511F-494E-8CDD-48CC380B33E2}"_guid,
        [] { return ComPtr<IUnknown>::Adopt(static_cast<IQVElement*>(Make<IQVControl>().Detach())); });
    const auto description = FS::ReadFile(FS::GetResourceFolder() + u"/../docs/layouts.md");
    ASSERT_TRUE(description);
    const std::string begin = "```xml\n";
    int examples = 0;
    for (size_t at = description->find(begin); at != std::string::npos; at = description->find(begin, at + 1))
    {
        const size_t first = at + begin.size();
        const std::string example = description->substr(first, description->find("```", first) - first);
        if (example.starts_with("<colour"))
            continue; // of the style file
        Show(example);
        EXPECT_THAT(records.Take("QVLayout"), ElementsAre()) << example;
        EXPECT_THAT(records.Take("QVStyle"), ElementsAre()) << example;
        ++examples;
    }
    EXPECT_GE(examples, 2);
}

TEST_F(LayoutTest, TheStyleFileIsSoundAndHasTheStylesThatCodeAsksFor)
{
    QVStyleSheet().Read();
    const auto button = Make<IQVButton>();
    for (const char16_t* style : {u"ZR_Favor_Button",
                                  u"ZR_UnFavor_Button",
                                  u"ZR_Subscribe_Button_HDPI",
                                  u"ZR_Peerages_WatchButton",
                                  u"ZR_Peerages_WatchedButton",
                                  u"ZR_redlike_Button_Default",
                                  u"ZR_redlike_Button_disabled",
                                  u"ZR_redmlike_Button_Default",
                                  u"ZR_redmlike_Button_disabled",
                                  u"ZR_RoomState_Button",
                                  u"ZR_Room_Offline_Button",
                                  u"ZR_Acompany_Open_ComboButton",
                                  u"ZR_Acompany_ShutDown_ComboButton",
                                  u"ZR_MusicPlayer_Menu",
                                  u"ZR_MusicPlayer_MenuItem",
                                  u"ZR_VerScrollbarInit",
                                  u"ZR_ProfileScrollbar",
                                  u"ZR_Static_BigScreen_StageBarItem_Select",
                                  u"ZR_Static_BigScreen_StageBarItem_UnSelect",
                                  u"ZR_Static_OrderNum",
                                  u"window_nostatusbar",
                                  u"window_xp_baseconfig"})
        button->SetStyle(style);
    EXPECT_THAT(records.Take("QVStyle"), ElementsAre());
    button->SetStyle(u"NoSuchStyle");
    EXPECT_THAT(records.Take("QVStyle"), ElementsAre("no style NoSuchStyle"));
    EXPECT_EQ(button->GetStyle(), u"window_xp_baseconfig");
}
