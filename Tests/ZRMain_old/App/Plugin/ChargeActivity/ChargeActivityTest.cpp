#include "Tests/ZRMain_old/App/Plugin/Gift/PayTest.h"
#include "VUdod_old/Protocol/activity.pb.h"
#include "ZRMain_old/App/Include/IZRChargeActivityMgr.h"
#include "ZRMain_old/App/Plugin/ChargeActivity/ZRChargeActivityCtrl.h"

using namespace mavu::love;
using namespace testing;

using ChargeActivityTest = PayTest;

constexpr std::u16string_view entrance = u"ShowChargeActivityImg";

TEST_F(ChargeActivityTest, TheEntranceOpensThePageWhichClosesOrLeadsToThePayWindow)
{
    Enter();
    EXPECT_FALSE(Find(entrance));
    Reenter(520);
    Util::Core::GetService<IZRChargeActivityMgr>()->RequestChargeActivityInfo();
    Turn();
    Find(entrance)->SetName(u"first");
    EXPECT_FALSE(Find(entrance)) << "a second answer has made a second entrance";
    EXPECT_EQ(Find(u"first")->GetPos().y, 300);
    EXPECT_EQ(Find(u"first")->GetMargins().right, 0) << "an empty place beside it, as no lottery is shown";

    SetEnv("AutoTest=1");
    Click(u"first");
    EXPECT_FALSE(FindWindow(activityWindow));
    SetEnv("");
    Click(u"first");
    Click(u"first");
    PageDriver page(FindWindow(activityWindow));
    EXPECT_EQ(page.GetText("#name"), "Self");
    EXPECT_EQ(page.Run("location.search"), "?uid=1001&gender=1&fromid=0");
    page.Click("#close");
    EXPECT_TRUE(Await([] { return !FindWindow(activityWindow); }));

    Click(u"first");
    PageDriver(FindWindow(activityWindow)).Click("#charge");
    EXPECT_TRUE(Await([] { return !FindWindow(activityWindow); }));
    EXPECT_TRUE(FindWindow(payWindow));

    EXPECT_EQ(Make<ZRChargeActivityCtrl>()->Create(center->GetRegion(ZRRegion::MiddlePanel)), S_OK);
}

TEST_F(ChargeActivityTest, TheManagerTellsEveryOutcomeAndKeepsTheLastGoodOne)
{
    using Info = ZRChargeActivityInfo;
    const auto activity = Util::Core::GetService<IZRChargeActivityMgr>();
    std::vector<std::pair<Info, uint32_t>> told;
    EventSink<IZRChargeActivityMgrEvt> sink;
    sink->OnChargeActivityInfoCallback = [&](IZRChargeActivityMgr*, Info info, uint32_t code)
    { told.emplace_back(info, code); };
    sink.SetEvtSrc(activity);

    server.Hold(Command::GetActInfo);
    for (int request = 0; request < 4; ++request)
        activity->RequestChargeActivityInfo();
    GetActInfoRsp answer;
    answer.mutable_act_info()->set_value_1(7);
    answer.mutable_act_info()->set_status(ACT_RUNNING);
    answer.mutable_act_info()->set_value_3(9);
    server.Reply(Command::GetActInfo, answer);
    server.Reply(Command::GetActInfo, "", 5);
    server.Reply(Command::GetActInfo, "");
    Turn(host.settings.channelTimeOut);

    const Info good{7, Info::Running, 9}, stopped{0, Info::Stopped, 0};
    EXPECT_THAT(told, ElementsAre(Pair(good, 0), Pair(stopped, 5), Pair(stopped, ErrorCode::NoResult),
                                  Pair(stopped, ErrorCode::TimeOut)));
    EXPECT_EQ(activity->GetChargeActivityInfo(), good);
}
