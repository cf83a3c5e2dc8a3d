#include "Tests/Fixtures/HostTest.h"

#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVWin.h"

HostTest::HostTest(ClassObjectSource module) : host({}, module, server)
{
    host.messageBoxes->answer = [this](IQVStandardWin& box)
    {
        const auto text = box.FindByName<IQVLabel>(u"ID_StaticText");
        m_boxes.push_back(Util::Convert::Utf8FromWS(text ? text->GetText() : u""));
        if (boxAnswers.empty())
            return HostMessageBoxes::Answer{MessageBoxResult::CloseButton};
        const auto answer = boxAnswers.front();
        boxAnswers.pop_front();
        return answer;
    };
}

HostTest::~HostTest()
{
    // Waits as the host does, but not for ever.
    host.AnnounceExit();
    int32_t& exitLock = host.core->GetXShell()->m_nCount;
    if (exitLock > 0)
        Clock::Advance(60'000);
    EXPECT_LE(exitLock, 0) << "the exit lock is still held";
    exitLock = 0;
}
