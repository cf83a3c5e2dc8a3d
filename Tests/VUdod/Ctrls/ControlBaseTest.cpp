#include "VUdod/Base/Ctrls/ControlBase.h"
#include "Platform/Core/MessageLoop.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVWin.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Platform/OwnFolder.h"
#include "ZRMain_old/App/Ctrl/ZRBaseCtrl.h"

#include <gtest/gtest.h>

namespace
{
struct IHandsPage : ComExtension<IHandsPage, IZRBaseCtrl>
{
    static constexpr GUID iid = "{B1C4D2A0-3C1E-4E55-9B1B-6A1F0E5C7D21}"_guid;

    virtual int GetCount() = 0;
};

class HandsPage final : public ControlBase<IHandsPage>
{
public:
    explicit HandsPage(std::u16string layout) : m_layout(std::move(layout)) {}

    HRESULT Create(IQVElement* parent, IKZData*) override
    {
        if (FAILED(LoadLayout(m_layout, parent)))
            return E_FAIL;
        On(Find<IQVButton>(u"Raise"), QVEvent::Click, [this] { ++m_count; });
        return S_OK;
    }
    int GetCount() override { return m_count; }

private:
    const std::u16string m_layout;
    int m_count = 0;
};
} // namespace

TEST(AControl, BuildsItsLayoutAndHearsItsElements)
{
    AsyncTask::MessageLoop loop;
    const OwnFolder folder;
    const std::u16string file = folder.path + u"/Hands.xml";
    FS::WriteFile(file, R"(<layouts><Control name="HandsPage" size="200,100">
                               <Button name="Raise" size="50,20"/>
                           </Control></layouts>)");
    const auto window = Make<IQVStandardWin>();
    window->Create(nullptr);
    window->SetSize(300, 200);

    auto page = Make<HandsPage>(file + u"|HandsPage");
    ASSERT_EQ(page->Create(window, nullptr), S_OK);
    EXPECT_EQ(page->GetSize(), (SIZE{200, 100}));
    // A search by name finds the control's own interface.
    const auto found = window->FindByName<IHandsPage>(u"HandsPage");
    ASSERT_EQ(found, page);
    const auto button = found->FindByName<IQVButton>(u"Raise");
    GuiDriver person(window);
    person.Click(button);
    EXPECT_EQ(found->GetCount(), 1);
    window->Destroy();

    const auto broken = Make<HandsPage>(file + u"|NoSuchPage");
    const auto other = Make<IQVStandardWin>();
    EXPECT_EQ(broken->Create(other, nullptr), E_FAIL);
    EXPECT_TRUE(other->GetChildren().empty());
}

TEST(AControl, AndItsLogicHoldEachOtherUntilTheyAreParted)
{
    const auto control = Make<ZRBaseCtrl>();
    const auto logic = Make<ZRBaseCtrlLogic>();
    control->SetLogic(nullptr);
    control->SetLogic(logic);
    EXPECT_EQ(logic->GetCtrl(), control);
    EXPECT_EQ(control->GetLogic(), logic);
    control->SetLogic(nullptr);
    EXPECT_FALSE(logic->GetCtrl());
    EXPECT_FALSE(control->GetLogic());
}
