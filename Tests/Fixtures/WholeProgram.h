#pragma once

#include "Host/HostProgram.h"
#include "Tests/Fixtures/NoisyServer.h"

// The program that ./run starts, but in this process and on either clock: the host's window with its hall,
// every plugin and guide, and the demo with its people. Links lead nowhere, and the file dialog always
// chooses the same photo. The program writes into the data folder, so keep an OwnFolder around it.
//
//     WholeProgram program;
//     program.ClearTheWay();
//     program.Perform({[&] { program.Click(u"buyfinance"); }, …});
class WholeProgram
{
public:
    using Step = std::function<void()>;

    // Begins to enter the room. The seed decides on the faults of the connection.
    explicit WholeProgram(const HostSettings& settings = {}, uint32_t seed = 1);
    ~WholeProgram();

    // From now on, in this data folder, web pages stay empty, which is quick and leaves nothing to chance.
    static void LeavePagesEmpty(bool isEmpty = true);

    // --- Time

    void Pass(int64_t milliseconds);
    // All that is due has run, downloads have come, and the windows are painted.
    void Settle();

    // --- Steps. When a step opens a modal window, the next step is taken inside that window's run. The modal
    // windows that are open after the last step are closed.

    // Repeats the step until it answers false, or the program ends.
    void TakeSteps(const std::function<bool()>& step);
    void Perform(const std::vector<Step>& steps);

    // --- What a person does

    // Clicks the first element of that name that can be reached, the latest window first. Its path, as
    // Reach::PathOf gives it, must contain `within`. False when there is none.
    bool Click(std::u16string_view name, const std::string& within = {});
    static bool Click(IQVElement& element);
    // The buttons that can be reached, but for those that close or minimise the program's window.
    std::vector<ComPtr<IQVElement>> ButtonsOf(IQVWin& where) const;
    // The room is there, and neither a box nor a shade lies over it.
    bool IsRoomFree() const;
    // Makes one attempt to free the room, with what anybody would think of: Escape, a button, patience.
    void TryToFreeRoom();
    // Tries until the room is free and stays so. False when the user is stuck.
    bool ClearTheWay();

    // The server's side; null while the user is in no room.
    Server::Room* Room() { return server.FindUser(m_uid)->room; }

    AsyncTask::MessageLoop loop;
    RoomServer server;
    NoisyServer line;
    HostProgram host;
    ComPtr<IQVWin> window;

private:
    void TakeStepsIn(IQVWin* modal, const std::function<bool()>& step, bool& isOver);

    const uint64_t m_uid;
    std::mt19937 m_dice;
};
