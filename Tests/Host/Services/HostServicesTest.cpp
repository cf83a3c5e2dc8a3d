#include "Host/Services/HostGuideState.h"
#include "Host/Services/HostStore.h"
#include "Tests/Fixtures/HostTest.h"
#include "VUdod/Include/ZR/Core/IZRDataReport.h"
#include "VUdod/Include/ZR/Core/IZRNewbieGuideState.h"
#include "VUdod/Include/ZR/Core/IZRPhotoViewer.h"
#include "VUdod/Include/ZR/Core/IZRShellService.h"
#include "VUdod_old/Protocol/Commands.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(HostTest, TheSessionKeyGoesToEverybodyWhoListensAndToNoLog)
{
    host.settings.sessionKey = u"secret";
    const auto keys = host.core->GetKeyMgr();
    std::vector<std::string> heard;
    EventSink<IZRKeyMgrEvt> asking, other;
    for (auto* sink : {&asking, &other})
    {
        (*sink)->OnSKeyCallback = [&](uint64_t uin, std::u16string_view key, uint32_t error)
        {
            heard.push_back(std::to_string(uin) + Util::Convert::Utf8FromWS(key) + std::to_string(error));
            asking.ResetEvtSrc();
        };
        sink->SetEvtSrc(keys);
    }
    keys->RequestSKey();
    EXPECT_THAT(heard, IsEmpty());
    Clock::Advance(0);
    EXPECT_THAT(heard, ElementsAre("10001001secret0", "10001001secret0"));

    heard.clear();
    host.settings.sessionKey.clear();
    keys->RequestSKey();
    Clock::Advance(0);
    EXPECT_THAT(heard, ElementsAre("1000100110015"));
    EXPECT_FALSE(log.Contains("secret"));
}

TEST_F(HostTest, FollowingIsCurrentWhenItsEventComes)
{
    const auto follows = Util::Core::GetService<IZRSubscribe>();
    std::vector<std::string> heard;
    EventSink<IZRSubscribeEvt> sink;
    const auto note = [&](std::string name)
    {
        return [&heard, name](IZRSubscribe* source, uint64_t uid, uint32_t result)
        {
            heard.push_back(name + " " + std::to_string(uid) + " " + std::to_string(result) +
                            (source->IsSubscribed(uid) ? " followed by " : " not followed by ") +
                            std::to_string(source->GetSubscriberCount(uid)));
        };
    };
    sink->OnSubscribeCallback = note("follow");
    sink->OnCancelSubscribeCallback = note("cancel");
    sink->OnUpdateCount = note("count");
    sink->OnRequestSubscribeListCallback = note("list");
    sink.SetEvtSrc(follows);
    host.follows->SetCount(2001, 5);

    follows->Subscribe(2001);
    EXPECT_FALSE(follows->IsSubscribed(2001));
    Clock::Advance(0);
    host.follows->result = 1;
    follows->CancelSubscribe(2001);
    follows->RequestSubscribeList();
    Clock::Advance(0);
    EXPECT_THAT(heard, ElementsAre("follow 2001 0 followed by 6", "count 2001 0 followed by 6",
                                   "cancel 2001 1 followed by 6", "count 2001 1 followed by 6",
                                   "list 0 1 not followed by 0"));
}

TEST_F(HostTest, ShellReportsAndPhotosAreLogged)
{
    const auto shell = Util::Core::GetService<IZRShellService>();
    shell->OnRoomInfo(u"房间", 5, 888);
    shell->OpenRoom(10888, -1, 3);
    EXPECT_EQ(shell->GetLinkMode(), 0);
    EXPECT_THAT(log.Take("HostShell"), ElementsAre("OnRoomInfo 房间, 5, 888", "OpenRoom 10888, -1, 3"));

    const auto exports = Query<IZRShell>(shell);
    EXPECT_EQ(exports->CanExit(), 1);
    host.core->GetXShell()->m_nCount = 1;
    EXPECT_EQ(exports->CanExit(), 0);
    host.core->GetXShell()->m_nCount = 0;

    const auto reports = Util::Core::GetService<IZRDataReport>();
    const auto record = Util::Core::CreateObject<IKZData>();
    record->Set("roomId", 10888);
    record->Set("str1", u"x");
    reports->ReportStart(record);
    reports->ReportRecord(u"enterroom", record);
    reports->ReportNumbers(u"roomentry", {1, 2, 3, 4});
    reports->ReportAction(u"click", 10888, 1, 2, u"edit", u"");
    EXPECT_THAT(log.Take("HostReports"), ElementsAre("start", "enterroom roomId=10888 str1=x",
                                                     "roomentry 1 2 3 4", "click edit 10888 1 2 "));

    const auto photos = Make<IKZArray>();
    const auto viewer = Util::Core::GetService<IZRPhotoViewer>();
    viewer->Show(3, photos);
    photos->Append(u"a");
    photos->Append(u"b");
    viewer->Show(-2, photos);
    viewer->Show(9, photos);
    EXPECT_THAT(log.Take("HostPhotoViewer"), ElementsAre("", "a", "b"));
}

TEST_F(HostTest, TheGuideStateOutlastsTheHost)
{
    const auto state = Util::Core::GetService<IZRNewbieGuideState>();
    EXPECT_EQ(state->GetEnterCount(), 0u);
    EXPECT_TRUE(state->IsGuideShown()) << "guides are off";
    host.settings.server.hasGuides = true;
    EXPECT_FALSE(state->IsGuideShown());
    state->IncreaseEnterCount();
    state->IncreaseEnterCount();
    state->SetGuideShown();

    const auto later = Make<HostGuideState>(Make<HostStore>(), host.settings);
    EXPECT_EQ(later->GetEnterCount(), 2u);
    EXPECT_TRUE(later->IsGuideShown());
}
