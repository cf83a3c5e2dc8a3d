#pragma once

#include "Platform/Core/Format.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Windows/Clipboard.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/Reach.h"
#include "Tests/Fixtures/WholeProgram.h"
#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

// A user starts the program for the first time, among the demo's people. Every run is the same: the people's
// dice have a fixed seed, the clock is driven by hand, and pages, which take real time, stay empty unless a
// step asks for one.
class EveningTest : public testing::Test
{
protected:
    using Condition = std::function<bool()>;
    static constexpr int64_t glance = 500; // milliseconds
    static constexpr int64_t minute = 60'000;

    EveningTest() { WholeProgram::LeavePagesEmpty(); }

    // The first of that name that is shown in a window, or in an element of the room.
    static ComPtr<IQVElement> Shown(std::u16string_view name, std::u16string_view within = u"HostWnd")
    {
        const ComPtr<IQVElement> window = FindWindow(within);
        const auto around = window ? window : Shown(within);
        return around ? ShownIn(*around, name) : nullptr;
    }
    static std::string Read(std::u16string_view name, std::u16string_view within = u"HostWnd")
    {
        const auto text = Query<IQVText>(Shown(name, within));
        return text ? Util::Convert::Utf8FromWS(text->GetText()) : "";
    }

    // Tests the condition again and again while the evening goes on. False when it does not hold within
    // `patience`.
    [[nodiscard]] bool Await(const Condition& condition, int64_t patience = minute)
    {
        bool hasCome = false;
        program.TakeSteps(
            [&]
            {
                if (hasCome || (hasCome = condition()) || (patience -= glance) < 0)
                    return false;
                program.Pass(glance);
                return true;
            });
        return hasCome;
    }

    // Clicks the element as soon as nothing covers it.
    void Click(std::u16string_view name, std::u16string_view within = u"HostWnd")
    {
        bool isDone = false;
        const auto click = [&]
        {
            if (std::exchange(isDone, true))
                return true;
            const auto element = Shown(name, within);
            return isDone = element && WholeProgram::Click(*element);
        };
        EXPECT_TRUE(Await(click)) << Util::Convert::Utf8FromWS(name) << " is out of reach";
        program.Perform({});
    }
    // Leaves the pointer on a head until the panel has come up.
    void RestOnHead(int32_t seatNo, std::u16string_view panel)
    {
        person.Move(Shown(u"RoomID"));
        EXPECT_TRUE(
            Await([&] { return !Shown(u"UserBriefCtrl") && Reach::PointOf(*Shown(u"head", Seat(seatNo))); }));
        person.Move(Shown(u"head", Seat(seatNo)));
        EXPECT_TRUE(Await([&] { return bool(Shown(panel)); })) << Util::Convert::Utf8FromWS(panel);
    }
    std::string ReadChat()
    {
        Shown(u"ChatViewEx")->SetFocus();
        person.Key('A', QVMessage::Ctrl);
        person.Key('C', QVMessage::Ctrl);
        return Util::Convert::Utf8FromWS(GetClipboardText());
    }

    // The women's row has the seats 1 to 4.
    static std::u16string Seat(int32_t seatNo)
    {
        return Format(u"seat_%d_%d", seatNo <= 4 ? 2 : 1, (seatNo - 1) % 4);
    }
    Server::User& GuestOn(int32_t seatNo)
    {
        return *program.server.FindUser(room.Dating().vip_users(seatNo).uid());
    }

    const OwnFolder folder;
    const HostSettings settings{};
    WholeProgram program{settings};
    GuiDriver person{program.window};
    Server::Room& room = *program.server.FindRoomByShowNo(Server::Demo::mainRoom);
    Server::User& me = *program.server.FindUser(settings.uid);

private:
    static ComPtr<IQVElement> ShownIn(IQVElement& around, std::u16string_view name)
    {
        for (const auto& child : around.GetChildren())
            if (!child->IsHidden())
                if (const auto found = child->GetName() == name ? child : ShownIn(*child, name))
                    return found;
        return nullptr;
    }
};
