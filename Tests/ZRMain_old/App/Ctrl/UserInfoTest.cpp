#include "Platform/Gui/IQVLabel.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/ZRMain_old/App/Ctrl/CtrlTest.h"
#include "Tests/ZRMain_old/App/ProfileCards.h"
#include "VUdod/Base/Util/Kernel.h"
#include "ZRMain_old/App/Ctrl/ZRUserActionButtonLogic.h"
#include "ZRMain_old/App/Ctrl/ZRUserInfoCtrlLogic.h"

using namespace testing;

namespace
{
class UserInfoTest : public CtrlTest
{
protected:
    UserInfoTest()
    {
        for (const auto* name : {u"name", u"age", u"location", u"trend", u"popularity"})
        {
            const auto label = Make<IQVLabel>();
            label->SetName(name);
            label->SetSize(100, 20);
            label->Create(window);
        }
    }

    // The server changes the profile, and the client hears of it.
    template <class Act>
    ComPtr<IZRUser> Change(uint64_t uid, Act change)
    {
        auto& user = roomServer.AddUser(uid, "Ann", mavu::love::GENDER_FEMALE);
        change(user.profile);
        user.Touch();
        const auto known = ZRUtil::Kernel::GetUser(uid);
        known->ForceUpdate(ZRUserLevel::Full);
        Clock::Advance(5000);
        return known;
    }
    std::vector<std::u16string> Texts()
    {
        std::vector<std::u16string> texts;
        for (const auto& element : window->GetChildren())
            if (const auto label = Query<IQVLabel>(element))
                texts.push_back(label->GetText());
        return texts;
    }
};
} // namespace

TEST_F(UserInfoTest, ShowsTheUserInWhatTheControlHas)
{
    using Profile = mavu::love::UserInfo;
    ZRUserInfoCtrlLogic info;
    info.SetUser(window, nullptr);
    EXPECT_THAT(Texts(), ElementsAre(u"", u"0", u"外星/火星", u"", u"0"));

    const auto ann = Change(2001,
                            [](Profile& profile)
                            {
                                profile.set_trend("可爱的人");
                                profile.set_popularity(12);
                                profile.set_birth_country("中国");
                                profile.set_birth_province("四川");
                                profile.set_birth_city("成都");
                            });
    info.SetUser(window, ann);
    EXPECT_THAT(Texts(), ElementsAre(u"Ann", u"0", u"四川成都", u"想找：可爱的人", u"12"));
    Change(2001,
           [](Profile& profile)
           {
               profile.set_name("Anna");
               profile.set_birth_country("法国");
               profile.set_birth_province("");
               profile.set_birth_city("巴黎");
           });
    EXPECT_THAT(Texts(), ElementsAre(u"Anna", u"0", u"法国巴黎", u"想找：可爱的人", u"12"));

    info.SetUser(window, Change(2002, [](Profile&) {}));
    Change(2001, [](Profile& profile) { profile.set_name("Annabel"); });
    EXPECT_EQ(Texts().front(), u"Ann") << "only the one who is shown now";
    info.SetUser(window, nullptr);
    EXPECT_EQ(Texts().front(), u"");
}

using UserButtonTest = FeatureTest;

TEST_F(UserButtonTest, IsThereOnlyWhileThereIsSomebody)
{
    Enter();
    const auto seats = center->GetPlugin(ZRPluginKey::VipSeats);
    const auto frame = center->GetRegion(ZRRegion::MainFrame);
    const auto add = [&](std::u16string_view name)
    {
        const auto button = Make<IQVButton>();
        button->SetName(name);
        button->SetSize(100, 20);
        button->Create(frame);
        return button;
    };
    const auto button = add(u"card");
    ZRUserInfoCardButtonLogic card(u"card");
    card.SetPlugin(seats);
    card.SetUser(frame, nullptr);
    EXPECT_TRUE(button->IsHidden());
    card.SetUser(frame, ZRUtil::Kernel::GetUser(2001));
    card.SetUser(frame, ZRUtil::Kernel::GetUser(2002));
    person.Click(button);
    EXPECT_THAT(TakeCards(), ElementsAre(2002u));

    card.SetUser(frame, nullptr);
    EXPECT_TRUE(button->IsHidden());

    add(u"chat");
    ZRUserInfoSendPMButtonLogic chat(u"chat");
    chat.SetPlugin(seats);
    chat.SetUser(frame, ZRUtil::Kernel::GetUser(2001));
    person.Click(u"chat");
    EXPECT_THAT(TakeBoxes(), ElementsAre("私聊系统正在升级，敬请期待！"));
}
