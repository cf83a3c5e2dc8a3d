#pragma once

#include "Platform/Core/Geometry.h"

#include <QImage>
#include <QLocalSocket>
#include <QProcess>
#include <gmock/gmock.h>

#include <csignal>
#include <functional>
#include <optional>

// Waits until the condition holds; the test fails and ends when it does not come to that.
#define SOON(...) Await([&] { return bool(__VA_ARGS__); }, #__VA_ARGS__, __FILE__, __LINE__)

// The real program on an X display of its own, under a window manager, and a person who works it with real
// events. A feature that brings a new kind of window adds a case like this:
//
//     TEST_F(DesktopTest, TheCardOpensOverTheRoom)
//     {
//         Open();
//         Click("ProfileCtrl/head");
//         ExpectOverRoom(Find("ProfileCard").window);
//         Key("Escape");
//         SOON(!Look("ProfileCard"));
//     }
//
// Afterwards the program has to end cleanly. A test that fails leaves a picture of its screen.
class DesktopTest : public testing::Test
{
protected:
    using Window = uint32_t;

    struct Setup
    {
        QStringList options;
        QString screen = "1366x768";
        int dpi = 96;
        QStringList environment; // "NAME=value"
        // The settings file. The offer would open by itself, and shade the room.
        QByteArray settings = "[Pay]\nFirstChargeOffer = 0";
    };
    // Returns when the room is in the window. An earlier desktop is closed.
    void Open(const Setup& setup);
    void Open() { Open({}); }
    void TearDown() override;

    // --- Elements. A path is names or whole texts, each somewhere inside the one before: "messagebox/确定".
    // What is hidden or covered is not seen; the latest window comes first.

    struct Seen
    {
        Window window;
        RECT place; // on the screen
        bool isChosen, isDisabled, hasFocus;
        std::string text;

        POINT Middle() const { return {(place.left + place.right) / 2, (place.top + place.bottom) / 2}; }
    };
    std::optional<Seen> Look(const QString& path);
    // Waits until the element is there, and its window on the screen.
    Seen Find(const QString& path);

    // --- Hands. They click and press keys as a person does, who first sees what came of the act before.

    enum Button
    {
        Left = 1,
        Right = 3
    };
    void Point(POINT screen);
    void Click(POINT screen, Button button = Left);
    // Waits until the element stands still: a program that is busy may yet have to learn that its window was
    // moved.
    void Click(const QString& path, Button button = Left);
    // As xdotool names them: "Return", "shift+Tab".
    void Key(const QString& key);
    // Waits until window manager and program have dealt with what the hands did, and with each other's
    // answer. The window manager can swallow a press that comes while it is still busy with the one before.
    // Only what runs xdotool by itself has to call this.
    void Settle();
    // Runs a tool on this desktop, such as xdotool or wmctrl, and returns what it prints.
    QByteArray Run(const QString& commandLine);

    // --- The desktop

    RECT PlaceOf(Window window);
    bool IsOnScreen(Window window);
    bool IsAbove(Window upper, Window lower);
    // The windows that the window manager knows, the lowest first.
    std::vector<Window> Stack();
    Window Active();
    QByteArray Property(Window window, const QString& name);
    QImage Picture();
    // The window of another program, which takes the input.
    Window OpenStranger();
    // The window must lie inside the screen and above the room, and be minimised and restored with the room.
    void ExpectOverRoom(Window window);

    // --- The program

    QString Home() const { return m_environment.value("HOME"); }
    void Signal(int number);
    // The program must end with status 0, having left the room.
    void ExpectCleanEnd();
    // No link is ever opened: the system's opener finds no program. While links are held, it takes its time.
    void HoldLinks();
    size_t HeldLinks();
    void ReleaseLinks();

    void Await(const std::function<bool()>& condition, const char* what, const char* file, int line);

    Window room = 0;

private:
    void Press(POINT screen, Button button);
    void StartDesktop(const Setup& setup);
    void Start(QProcess& process, const QString& program, const QStringList& arguments);
    void Close();

    QProcess m_desktop;
    QProcess m_program;
    QProcess m_stranger;
    QProcessEnvironment m_environment;
    QLocalSocket m_probe;
    RECT m_screen;
};
