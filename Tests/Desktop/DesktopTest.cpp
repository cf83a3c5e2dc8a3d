#include "Tests/Desktop/DesktopTest.h"

#include "Platform/Gui/Private/Look.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QDir>
#include <QRegularExpression>
#include <QThread>

namespace
{
// For a busy machine and the sanitizers. Only a test that fails waits so long.
constexpr int patience = 90'000;

int NumberAfter(const QByteArray& text, const QString& label)
{
    return QRegularExpression(label + R"(\s*(-?\d+))").match(text).captured(1).toInt();
}

void Write(const QString& path, const QByteArray& content)
{
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(content);
    file.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}
} // namespace

void DesktopTest::Await(const std::function<bool()>& condition, const char* what, const char* file, int line)
{
    for (const QDeadlineTimer deadline(patience); !condition(); QThread::msleep(20))
        if (deadline.hasExpired())
        {
            ADD_FAILURE_AT(file, line) << "It never came to this: " << what;
            throw std::runtime_error("The test cannot go on.");
        }
}

// --- Beginning and end

void DesktopTest::Open(const Setup& setup)
{
    Close();
    for (QProcess* const process : {&m_desktop, &m_program})
        process->setProcessChannelMode(QProcess::ForwardedErrorChannel);
    StartDesktop(setup);
    const QString folder = QCoreApplication::applicationDirPath();
    Write(Home() + "/xdg-open",
          "#!/bin/sh\ntouch ~/held.$$\nwhile [ -e ~/hold ]; do sleep 0.05; done\nrm -f ~/held.$$\nexit 3\n");
    m_environment.insert("PATH", Home() + ":" + m_environment.value("PATH"));
    m_environment.insert("QT_PLUGIN_PATH", folder + "/plugins");
    m_environment.insert("QT_QPA_GENERIC_PLUGINS", "probe:" + Home() + "/probe");
    for (const QString& variable : setup.environment)
        m_environment.insert(variable.section('=', 0, 0), variable.section('=', 1));
    // Guides would cover the room; a later line may bring them back.
    Write(Home() + "/Room.ini", "[Host]\nGuides = 0\nAnswerTime = 200\n" + setup.settings);
    Start(m_program, folder + "/room", QStringList{"--settings", Home() + "/Room.ini"} + setup.options);
    SOON((m_probe.connectToServer(Home() + "/probe"), m_probe.waitForConnected(patience)));
    room = Find("MainWnd").window;
}

// The desktop ends when its standard input is closed. So it never outlives this process, however that ends.
void DesktopTest::StartDesktop(const Setup& setup)
{
    m_environment = QProcessEnvironment::systemEnvironment();
    Start(m_desktop, DESKTOP_TOOL,
          {"--screen", setup.screen, "--dpi", QString::number(setup.dpi), "sh", "-c",
           R"(env -0; printf '\0'; cat)"});
    QByteArray variables;
    while (!variables.endsWith(QByteArray(2, '\0')))
    {
        if (!m_desktop.waitForReadyRead(patience))
            throw std::runtime_error("The desktop did not start.");
        variables += m_desktop.readAll();
    }
    m_environment.clear();
    for (const QString& variable :
         QString::fromUtf8(variables.data(), variables.size()).split('\0', Qt::SkipEmptyParts))
        m_environment.insert(variable.section('=', 0, 0), variable.section('=', 1));
    m_screen = {0, 0, setup.screen.section('x', 0, 0).toInt(), setup.screen.section('x', 1).toInt()};
}

void DesktopTest::Start(QProcess& process, const QString& program, const QStringList& arguments)
{
    process.setProcessEnvironment(m_environment);
    process.start(program, arguments);
    if (!process.waitForStarted(patience))
        throw std::runtime_error(program.toStdString() + " did not start.");
}

void DesktopTest::TearDown()
{
    if (HasFailure() && m_desktop.state() == QProcess::Running)
    {
        const QString file =
            QDir::current().filePath(testing::UnitTest::GetInstance()->current_test_info()->name()) + ".png";
        Picture().save(file);
        std::cout << "The screen: " << file.toStdString() << std::endl;
    }
    Close();
}

void DesktopTest::Close()
{
    if (room && !HasFailure())
    {
        Signal(SIGTERM);
        ExpectCleanEnd();
    }
    m_probe.abort();
    for (QProcess* const process : {&m_program, &m_stranger})
    {
        process->kill();
        process->waitForFinished(patience);
    }
    m_desktop.closeWriteChannel();
    m_desktop.waitForFinished(patience);
}

void DesktopTest::Signal(int number)
{
    ASSERT_EQ(m_program.state(), QProcess::Running);
    kill(pid_t(m_program.processId()), number);
}

void DesktopTest::ExpectCleanEnd()
{
    room = 0;
    ASSERT_TRUE(m_program.state() == QProcess::NotRunning || m_program.waitForFinished(patience))
        << "it runs on";
    EXPECT_EQ(m_program.exitStatus(), QProcess::NormalExit);
    EXPECT_EQ(m_program.exitCode(), 0);
    EXPECT_FALSE(Run(R"(grep -r "ZRRoom .* 3 -> 0" )" + Home() + "/.local/share/Corvane/Logs").isEmpty())
        << "the room was not left";
}

void DesktopTest::HoldLinks() { Write(Home() + "/hold", ""); }
size_t DesktopTest::HeldLinks() { return size_t(QDir(Home()).entryList({"held.*"}).size()); }
void DesktopTest::ReleaseLinks() { QFile::remove(Home() + "/hold"); }

// --- Elements

std::optional<DesktopTest::Seen> DesktopTest::Look(const QString& path)
{
    m_probe.write(path.toUtf8() + '\n');
    while (!m_probe.canReadLine())
        if (!m_probe.waitForReadyRead(patience))
            throw std::runtime_error("The program does not answer.");
    const QByteArrayList fields = m_probe.readLine().chopped(1).split(' ');
    if (fields.size() < 7)
        return std::nullopt;
    const int state = fields[5].toInt();
    return Seen{.window = fields[0].toUInt(),
                .place = {fields[1].toInt(), fields[2].toInt(), fields[3].toInt(), fields[4].toInt()},
                .isChosen = bool(state & QVLooks::Chosen),
                .isDisabled = bool(state & QVLooks::Disabled),
                .hasFocus = bool(state & QVLooks::Focused),
                .text = QByteArray::fromPercentEncoding(fields[6]).toStdString()};
}

DesktopTest::Seen DesktopTest::Find(const QString& path)
{
    SCOPED_TRACE(path.toStdString());
    std::optional<Seen> seen;
    SOON((seen = Look(path)) && IsOnScreen(seen->window));
    return *seen;
}

// --- Hands

// The room drops what comes quicker than a person can see what is there.
static const QString look = "sleep 0.35";

QByteArray DesktopTest::Run(const QString& commandLine)
{
    QStringList words = QProcess::splitCommand(commandLine);
    const QString program = words.takeFirst();
    QProcess tool;
    Start(tool, program, words);
    EXPECT_TRUE(tool.waitForFinished(patience)) << commandLine.toStdString();
    return tool.readAllStandardOutput();
}

void DesktopTest::Point(POINT screen) { Run(QString("xdotool mousemove %1 %2").arg(screen.x).arg(screen.y)); }
void DesktopTest::Click(POINT screen, Button button)
{
    Settle();
    Press(screen, button);
}
void DesktopTest::Click(const QString& path, Button button)
{
    Seen seen = Find(path);
    for (RECT before; before != seen.place; seen = Find(path))
    {
        before = seen.place;
        Settle();
    }
    Press(seen.Middle(), button);
}
void DesktopTest::Press(POINT screen, Button button)
{
    Run(QString("xdotool mousemove %1 %2 %3 click --delay 0 %4")
            .arg(screen.x)
            .arg(screen.y)
            .arg(look)
            .arg(button));
}
void DesktopTest::Key(const QString& key)
{
    Settle();
    Run(QString("xdotool %1 key --delay 0 %2").arg(look, key));
}

// Window manager and program take their requests in order, so any request with a visible answer will do.
void DesktopTest::Settle()
{
    for (const int desktops : {2, 3, 4})
    {
        Run(QString("wmctrl -n %1").arg(desktops));
        SOON(Run("xdotool get_num_desktops").toInt() == desktops);
        Look("MainWnd");
    }
}

// --- The desktop

RECT DesktopTest::PlaceOf(Window window)
{
    const QByteArray facts = Run(QString("xwininfo -id %1").arg(window));
    const int left = NumberAfter(facts, "Absolute upper-left X:");
    const int top = NumberAfter(facts, "Absolute upper-left Y:");
    return {left, top, left + NumberAfter(facts, "Width:"), top + NumberAfter(facts, "Height:")};
}

bool DesktopTest::IsOnScreen(Window window)
{
    return Run(QString("xwininfo -id %1").arg(window)).contains("IsViewable");
}

bool DesktopTest::IsAbove(Window upper, Window lower)
{
    const std::vector<Window> stack = Stack();
    return std::find(std::ranges::find(stack, lower), stack.end(), upper) != stack.end();
}

std::vector<DesktopTest::Window> DesktopTest::Stack()
{
    std::vector<Window> stack;
    for (const QByteArray& id : Run("xprop -root _NET_CLIENT_LIST_STACKING").split('#').last().split(','))
        if (const Window window = id.trimmed().toUInt(nullptr, 16))
            stack.push_back(window);
    return stack;
}

DesktopTest::Window DesktopTest::Active()
{
    return Run("xprop -root _NET_ACTIVE_WINDOW").split('#').last().trimmed().toUInt(nullptr, 16);
}

QByteArray DesktopTest::Property(Window window, const QString& name)
{
    return Run(QString("xprop -id %1 %2").arg(window).arg(name));
}

QImage DesktopTest::Picture() { return QImage::fromData(Run("import -silent -window root -depth 8 ppm:-")); }

DesktopTest::Window DesktopTest::OpenStranger()
{
    const size_t before = Stack().size();
    Start(m_stranger, "xmessage", {"-center", "Another program"});
    SOON(Stack().size() > before && Active() == Stack().back());
    return Active();
}

void DesktopTest::ExpectOverRoom(Window window)
{
    const RECT place = PlaceOf(window);
    EXPECT_TRUE(m_screen.Contains({place.left, place.top}) &&
                m_screen.Contains({place.right - 1, place.bottom - 1}));
    Run(QString("xdotool windowminimize %1").arg(room));
    SOON(!IsOnScreen(room) && !IsOnScreen(window));
    Run(QString("wmctrl -i -a %1").arg(room));
    SOON(IsOnScreen(room) && IsOnScreen(window) && IsAbove(window, room));
    // The input may still be on its way from window to window, which closes any list that opens meanwhile.
    Settle();
}
