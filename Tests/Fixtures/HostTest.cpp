#include "Tests/Fixtures/HostTest.h"

#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/IQVWin.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/OpenWindows.h"

namespace
{
// A box is named by the start of its text, so that one that many tests meet leaves one picture.
std::string PictureName(const std::string& text)
{
    constexpr size_t longest = 16;
    std::u16string start = Util::Convert::WSFromUtf8(text).substr(0, longest);
    std::erase_if(start, [](char16_t c) { return c < 128 && !std::isalnum(c); });
    return "Box-" + Util::Convert::Utf8FromWS(start);
}
} // namespace

HostTest::HostTest(ClassObjectSource module) : host({}, module, server)
{
    roomServer.Register(host.settings.uid, host.settings.Credentials());
    host.messageBoxes->answer = [this](IQVStandardWin& box)
    {
        const auto text = box.FindByName<IQVLabel>(u"ID_StaticText");
        m_boxes.push_back(Util::Convert::Utf8FromWS(text ? text->GetText() : u""));
        GuiDriver(&box).LeavePicture(PictureName(m_boxes.back()));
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
    // A window that this test has left open would be in the way of the next.
    for (const std::string& name : ListWindows())
        if (const auto window = FindWindow(Util::Convert::WSFromUtf8(name)))
            window->Destroy();
    // The addresses that this test has set lead nowhere in the next.
    KZResetStrings();
}
