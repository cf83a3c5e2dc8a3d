#include "Tests/Fixtures/Visits.h"

#include "Platform/Core/Private/Waiting.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/PageProcesses.h"
#include "Tests/Fixtures/Reach.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/ClassMap.h"

namespace
{
void PressAButton(WholeProgram& program, size_t number)
{
    const auto buttons = program.ButtonsOf(*program.window);
    if (!buttons.empty())
        WholeProgram::Click(*buttons[number % buttons.size()]);
}
} // namespace

bool VisitAndLeaveInAHurry(WholeProgram& program, size_t round)
{
    program.host.Open(round % 2 ? Server::Demo::sideRoom : Server::Demo::mainRoom);
    program.ClearTheWay();
    const auto room = FindWindow(u"MainWnd");
    if (!room)
        return false;
    bool wasAllOpen = false;
    program.Perform({[&] { program.Click(u"head", "/Profile/"); },
                     [&] { program.Click(u"head", "/WealthList/"); },
                     [&] { PressAButton(program, round / 2); }, [&] { program.Click(u"Gift", "/GiftCtrl/"); },
                     [&] { ZRUtil::ShowMessageBox(room, u"还在吗？", u"在"); },
                     [&]
                     {
                         wasAllOpen = FindWindow(u"ProfileDetailWnd") && !Reach::Modals().empty();
                         program.host.Leave(u"再见");
                     }});
    return wasAllOpen;
}

Leftovers::Leftovers(WholeProgram& program)
{
    // Only timers of the next hour count. Those for people's wings run for a day, whatever room the user is
    // in.
    constexpr uint64_t hour = 3'600'000;
    program.Perform({[&] { program.Pass(NoisyServer::longestDelay); }});
    TurnUntil(program.loop, [] { return PageProcesses::CountRenderers() == 0; });
    objects = moduleLockCount;
    windows = int64_t(ListWindows().size()) - 1;
    widgets = int64_t(GuiDriver::CountWidgets()) - 1;
    timers = int64_t(AsyncTask::CountWaiting(hour)) - int64_t(program.server.Rooms().size());
    pageProcesses = int64_t(PageProcesses::CountRenderers());
}
