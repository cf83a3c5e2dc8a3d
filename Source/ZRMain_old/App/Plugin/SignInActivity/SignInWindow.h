#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Listener.h"

// One of the two windows of the sign-in: it has a button "BtnClose", and keeps its place at the room when
// that is moved or sized. It goes with this object.
class SignInWindow
{
public:
    // The top left corner for a window of that size.
    using Place = POINT (*)(const RECT& room, SIZE size);

    explicit SignInWindow(Place place) : m_place(place) {}
    ~SignInWindow();

    // Not shown yet. Null while one is open, and when the layout cannot be built or lacks the button. The
    // room does not hear that it moves, so this takes the host's window, which it fills.
    ComPtr<IQVWin> Build(IQVWin* host, std::u16string_view layout);
    void Show();
    void Resize(SIZE size);
    void Close();

    // It was closed, by whomever.
    std::function<void()> onClosed;

private:
    void UpdatePosition();
    void Forget();

    const Place m_place;
    ComPtr<IQVWin> m_host;
    ComPtr<IQVWin> m_window;
    QVListener m_listener;
};
