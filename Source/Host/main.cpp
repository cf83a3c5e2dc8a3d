#include "Host/HostProgram.h"
#include "Host/Services/HostLog.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "Platform/SanitizerOptions.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QIcon>
#include <QPainter>
#include <QSvgRenderer>
#include <QTemporaryDir>
#include <QThreadPool>

#include <dlfcn.h>
#include <filesystem>
#include <iostream>
#include <unistd.h>

namespace
{
struct Failure
{
    std::string what;
};

// Control characters are replaced, so that a quoted name cannot break or forge a line.
void Say(const std::string& text)
{
    std::u16string line = Util::Convert::WSFromUtf8(text);
    std::ranges::replace_if(
        line, [](char16_t c) { return QChar::category(c) == QChar::Other_Control; }, u'?');
    std::cerr << Util::Convert::Utf8FromWS(line) << std::endl;
}

HostSettings LoadSettings(const QString& named)
{
    HostSettings settings{.server = {.hasGuides = true}};
    const std::u16string file =
        named.isEmpty() ? FS::GetAppDataFolder() + u"/Corvane/Room.ini" : named.toStdU16String();
    const std::string name = Util::Convert::Utf8FromWS(file);
    const auto text = FS::ReadFile(file);
    if (!text && !named.isEmpty())
        throw Failure{"The settings file " + name + " cannot be read. Is the name right?"};
    const std::u16string mistake = ReadHostSettings(Util::Convert::WSFromUtf8(text.value_or("")), settings);
    if (!mistake.empty())
        throw Failure{"In the settings file " + name + ", " + Util::Convert::Utf8FromWS(mistake) +
                      ". Mend the line, or delete it to get the default."};
    return settings;
}

// The module stays loaded until the process ends.
ClassObjectSource LoadModule()
{
    const std::string file = (QCoreApplication::applicationDirPath() + "/ZRMain_old.so").toStdString();
    void* const module = dlopen(file.c_str(), RTLD_NOW);
    if (!module)
        throw Failure{"The room module cannot be loaded (" + std::string(dlerror()) +
                      "). Build everything again with ./run."};
    void* const source = dlsym(module, "DllGetClassObject");
    if (!source)
        throw Failure{file + " is not the room module. Build everything again with ./run."};
    return reinterpret_cast<ClassObjectSource>(source);
}

// Why nothing can be made in the folder, which is made itself if need be; 0 when all is well.
int ErrorIn(const std::filesystem::path& folder)
{
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error)
        return error.value();
    std::string trial = folder / "XXXXXX";
    return mkdtemp(trial.data()) ? rmdir(trial.c_str()) : errno;
}

// The folder that stands in for a data folder that cannot be written; else null. A disk that is full may have
// room again, and then the user's own folder is the right one.
std::unique_ptr<QTemporaryDir> ProvideDataFolder()
{
    const std::u16string own = FS::GetAppDataFolder() + u"/Corvane";
    if (const int error = ErrorIn(own); error == 0 || error == ENOSPC || error == EDQUOT)
        return nullptr;
    Say("The folder " + Util::Convert::Utf8FromWS(own) +
        " cannot be written, so nothing of this visit is kept. APPDATA names another folder.");
    auto substitute = std::make_unique<QTemporaryDir>();
    FS::SetAppDataFolder(substitute->path().toStdU16String());
    return substitute;
}

void Run(const QCommandLineParser& options)
{
    HostSettings settings = LoadSettings(options.value("settings"));
    if (const QString room = options.value("room"); !room.isEmpty())
    {
        bool isNumber = false;
        settings.room = room.toUInt(&isNumber);
        if (!isNumber)
            throw Failure{"\"" + room.toStdString() + "\" is no room number. Try --room 888."};
    }
    settings.server.isHost = options.isSet("host");
    // Guide and first-charge offer would shade the picture, and use up the one time that each opens by
    // itself.
    if (options.isSet("picture"))
        settings.server.hasFirstChargeOffer = settings.server.hasGuides = false;
    const auto substituteFolder = ProvideDataFolder();
    const HostLog log;
    AsyncTask::MessageLoop loop;
    RoomServer server(settings.server);
    HostProgram program(settings, LoadModule(), server, server);
    if (!program.HasRoom(settings.room))
        throw Failure{"The server has no room " + std::to_string(settings.room) + ". Try --room 888."};
    if (!options.isSet("picture"))
        return program.Run();
    if (const std::string problem = program.SavePicture(options.value("picture").toStdString());
        !problem.empty())
        throw Failure{problem};
}

void ReadOptions(QCommandLineParser& options, const QStringList& arguments)
{
    options.setApplicationDescription("Opens a live dating room at a simulated server.");
    options.addOptions(
        {{"room", "The room to open: 888 (the demo room) or 520.", "number"},
         {"host", "You may lead the date: take the host's seat with the button \"我要当主持\" over it. "
                  "The red \"我要上台\" only queues you as a guest."},
         {"picture",
          "Opens the room without a display, lets it run for a few seconds, and writes its window "
          "into a PNG file.",
          "file"},
         {"settings", "Who is signed in, and more; by default Corvane/Room.ini in the user's data folder.",
          "file"},
         {{"h", "help"}, "Shows this text."}});
    const std::string wayOut = " --help tells what there is.";
    if (!options.parse(arguments))
        throw Failure{options.errorText().toStdString() + wayOut};
    if (const QStringList stray = options.positionalArguments(); !stray.isEmpty())
        throw Failure{"\"" + stray.first().toStdString() + "\" is no option." + wayOut};
}

bool HasDisplay()
{
    constexpr const char* names[] = {"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM"};
    return std::any_of(std::begin(names), std::end(names),
                       [](auto name) { return !qEnvironmentVariableIsEmpty(name); });
}

// Left to itself, the toolkit would load a plugin and draw the icon in four sizes.
QIcon DrawIcon()
{
    QPixmap icon(64, 64);
    icon.fill(Qt::transparent);
    QPainter painter(&icon);
    const std::u16string drawing = FS::ConvertToPureFile(u"platformres:Window/program.svg");
    QSvgRenderer(QString::fromStdU16String(drawing)).render(&painter);
    painter.end();
    return icon;
}

// The toolkit answers a display that it cannot open with advice about its plugins, and aborts.
void SayNoDisplay(QtMsgType type, const QMessageLogContext&, const QString&)
{
    if (type != QtFatalMsg)
        return;
    const QString display = qEnvironmentVariable("DISPLAY", qEnvironmentVariable("WAYLAND_DISPLAY"));
    Say("The display \"" + display.toStdString() + "\" cannot be opened. --picture FILE does without one.");
    std::_Exit(1);
}
} // namespace

int main(int count, char** arguments)
try
{
    QCommandLineParser options;
    ReadOptions(options, QStringList(arguments, arguments + count));
    if (options.isSet("help") || options.isSet("picture"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    else if (!HasDisplay())
        throw Failure{"There is no display for the window. --picture FILE does without one."};

    const QtMessageHandler usual = qInstallMessageHandler(SayNoDisplay);
    const QApplication application(count, arguments);
    qInstallMessageHandler(usual);
    QApplication::setWindowIcon(DrawIcon());
    // The toolkit shares the lines of a drawing out among as many threads as there are cores. Our drawings
    // are small: waking the threads takes longer than drawing, and a tenth of all processor time in a lively
    // room.
    QThreadPool::globalInstance()->setMaxThreadCount(1);

    if (options.isSet("help"))
        std::cout << options.helpText().toStdString();
    else
        Run(options);
    return 0;
}
catch (const Failure& failure)
{
    Say(failure.what);
    return 1;
}
