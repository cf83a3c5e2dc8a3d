// By default this takes seconds, and is the same every time: the clock is driven by hand and the pages are
// empty. For a longer run with real pages, which prints each step:
//
//     export MONKEY_STEPS=20000 MONKEY_SEED=7
//     build/asan/bin/EnduranceTests --gtest_filter='*Monkey*'
//
// With MONKEY_PAGES=0 as well, the pages stay empty, and what was found comes again.
#include "Tests/Fixtures/Monkey.h"

#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/Wish.h"
#include "Tests/Platform/OwnFolder.h"
#include "ZRMain_old/ClassMap.h"

#include <gmock/gmock.h>
#include <google/protobuf/stubs/logging.h>

namespace
{
struct Visitor
{
    const char* name;
    bool isHost;
    uint32_t room;
};
void PrintTo(const Visitor& visitor, std::ostream* out) { *out << visitor.name; }

class MonkeyTest : public testing::TestWithParam<Visitor>
{
protected:
    // The monkey finds the close button too. Each time it starts the program again, it is somebody a little
    // different.
    HostSettings SettingsOf(uint32_t life) const
    {
        HostSettings settings;
        settings.room = GetParam().room;
        settings.gender = 1 + life % 2;
        settings.server = {.isHost = GetParam().isHost,
                           .answerTime = 200,
                           .balance = life % 3 ? 50'000u : 20u,
                           .giftSwitch = life % 5 == 0,
                           .oldBalance = 300,
                           .hasIPhone = life % 2 == 0};
        return settings;
    }

    const OwnFolder folder;
    const google::protobuf::LogSilencer silence; // about every message that the line has spoilt
};

INSTANTIATE_TEST_SUITE_P(As, MonkeyTest,
                         testing::Values(Visitor{"Guest", false, Server::Demo::mainRoom},
                                         Visitor{"Host", true, Server::Demo::mainRoom},
                                         Visitor{"GuestInTheSideRoom", false, Server::Demo::sideRoom}),
                         testing::PrintToStringParamName());

TEST_P(MonkeyTest, BreaksNothingAndAlwaysGetsBackToTheRoom)
{
    const bool isAskedFor = std::getenv("MONKEY_STEPS");
    const uint32_t steps = Wish("MONKEY_STEPS", 600);
    const uint32_t seed = Wish("MONKEY_SEED", 1);
    WholeProgram::LeavePagesEmpty(!Wish("MONKEY_PAGES", isAskedFor));
    const int32_t objects = moduleLockCount;

    Monkey monkey(seed * 1000 + GetParam().room + GetParam().isHost);
    monkey.isTalkative = isAskedFor;
    for (uint32_t life = seed; monkey.CountSteps() < steps && !HasFailure(); ++life)
    {
        {
            const HostSettings settings = SettingsOf(life);
            WholeProgram program(settings, life);
            // By chance, few monkeys would find the way to a seat.
            if (GetParam().isHost || life % 2)
                program.Perform(
                    {[&]
                     {
                         Server::Room& room = *program.Room();
                         room.Sit(settings.uid, GetParam().isHost ? 0 : settings.gender == 1 ? 5 : 1);
                     }});
            program.line.noise = NoisyServer::Bad;
            monkey.Play(program, steps);
        }
        EXPECT_THAT(ListWindows(), testing::IsEmpty()) << "after the end, and\n" << monkey.Diary();
        EXPECT_EQ(moduleLockCount, objects) << "objects after the end, and\n" << monkey.Diary();
    }
    const auto touched =
        std::ranges::count_if(monkey.Touched(), [](const auto& each) { return each.second; });
    EXPECT_GT(touched, std::min(steps / 10, 100u)) << "the monkey has hardly got anywhere";
}
} // namespace
