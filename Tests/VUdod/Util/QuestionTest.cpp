#include "VUdod/Base/Util/Question.h"

#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Protocol/gift.pb.h"

using namespace mavu::love;

namespace
{
class QuestionTest : public HostTest
{
protected:
    void Ask(ZRQuestion& question)
    {
        question.Ask(Command::GetGiftList, GetGiftListReq(), [this](const GetGiftListRsp&) { ++news; });
    }
    size_t Asked() const { return server.Count(Command::GetGiftList); }
    void Answer(uint32_t code = 0)
    {
        EXPECT_TRUE(server.Reply(Command::GetGiftList, {}, code));
        Clock::Advance(0);
    }

    int news = 0;
};
} // namespace

TEST_F(QuestionTest, IsAskedUntilThereIsNewsAndByWishAfterGaps)
{
    ZRQuestion once;
    ZRQuestion kept{ZRQuestion::KeptByPushes};
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
    EXPECT_EQ(Asked(), 0u) << "nobody wants to know";

    server.Refuse();
    Ask(once);
    server.Refuse(false);
    Clock::Advance(1000);
    EXPECT_EQ(Asked(), 1u);
    Answer(5);
    Clock::Advance(4000);
    EXPECT_EQ(Asked(), 2u) << "after a refusal";
    once.Renew();
    Answer();
    EXPECT_EQ(news, 0) << "a push was newer";
    Clock::Advance(16'000);
    Answer();
    EXPECT_EQ(news, 1);

    Ask(kept);
    Answer();
    Clock::Advance(3'600'000);
    EXPECT_EQ(Asked(), 4u);
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
    EXPECT_EQ(Asked(), 5u) << "the one that pushes keep";
    kept.Forget();
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
    Clock::Advance(3'600'000);
    EXPECT_EQ(Asked(), 5u);
}

// An answer may open a window, which would come back after the user has closed it.
TEST_F(QuestionTest, BringsItsNewsOnceAlsoIfAGapEndsBeforeTheAnswer)
{
    ZRQuestion question;
    Ask(question);
    Util::Core::FireExtensions(&IZRLineEvt::OnPushesMissed);
    Answer();
    Answer();
    EXPECT_EQ(news, 1);
    EXPECT_TRUE(question.IsAnswered());
}

TEST_F(QuestionTest, IsAnsweredOnlyByTheAnswerToTheLastOne)
{
    ZRQuestion question;
    Ask(question);
    question.Ask(Command::GetGiftConfig, GetGiftConfigReq(), [](const GetGiftConfigRsp&) {});
    server.Reply(Command::GetGiftConfig, "", 5);
    Answer();
    EXPECT_EQ(news, 1);
    EXPECT_FALSE(question.IsAnswered());
    Clock::Advance(1000);
    EXPECT_TRUE(server.Reply(Command::GetGiftConfig)) << "the refused one is not asked again";
    Clock::Advance(0);
    EXPECT_TRUE(question.IsAnswered());
}

TEST_F(QuestionTest, AHandlerMayAskAnewOrEndTheQuestion)
{
    auto question = std::make_unique<ZRQuestion>();
    const auto end = [&](const GetGiftListRsp&) { question.reset(); };
    question->Ask(Command::GetGiftList, GetGiftListReq(),
                  [&](const GetGiftListRsp&) { question->Ask(Command::GetGiftList, GetGiftListReq(), end); });
    Answer();
    ASSERT_TRUE(question);
    EXPECT_FALSE(question->IsAnswered());
    Answer();
    EXPECT_FALSE(question);
}
