#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Listener.h"

// A window of the sign-in. It has a button "BtnClose", keeps its place when the room is moved or sized, and
// closes with this object.
class SignInWindow
{
public:
    // Gives the top left corner for a window of that size.
    using Place = POINT (*)(const RECT& room, SIZE size);

    explicit SignInWindow(Place place) : m_place(place) {}
    ~SignInWindow();

    // Builds the window, not shown yet. Null if it is open, or if the layout cannot be built or lacks the
    // button. Takes the host's window, which the room fills, because the room is not told when it moves.
    ComPtr<IQVWin> Build(IQVWin* host, std::u16string_view layout);
    void Show();
    void Resize(SIZE size);
    void Close();

    // The window was closed, by the user or by the program.
    std::function<void()> onClosed;

private:
    void UpdatePosition();
    void Forget();

    const Place m_place;
    ComPtr<IQVWin> m_host;
    ComPtr<IQVWin> m_window;
    QVListener m_listener;
};
