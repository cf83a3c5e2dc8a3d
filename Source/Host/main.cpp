#include "Host/HostProgram.h"
#include "Host/Services/HostLog.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <QApplication>
#include <QCommandLineParser>

#include <dlfcn.h>
#include <iostream>

namespace
{
struct Failure
{
    std::string what;
};

HostSettings LoadSettings(const QString& named)
{
    HostSettings settings;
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

void Run(const QCommandLineParser& options)
{
    if (const QStringList stray = options.positionalArguments(); !stray.isEmpty())
        throw Failure{"\"" + stray.first().toStdString() + "\" is no option. --help tells what there is."};
    HostSettings settings = LoadSettings(options.value("settings"));
    if (const QString room = options.value("room"); !room.isEmpty())
    {
        bool isNumber = false;
        settings.room = room.toUInt(&isNumber);
        if (!isNumber)
            throw Failure{"\"" + room.toStdString() + "\" is no room number. Try --room 888."};
    }
    settings.server.isHost = options.isSet("host");
    const HostLog log;
    AsyncTask::MessageLoop loop;
    HostProgram program(settings, LoadModule());
    if (!program.HasRoom(settings.room))
        throw Failure{"The server has no room " + std::to_string(settings.room) + ". Try --room 888."};
    if (!options.isSet("picture"))
        return program.Run();
    if (const std::string problem = program.SavePicture(options.value("picture").toStdString());
        !problem.empty())
        throw Failure{problem};
}

bool HasDisplay()
{
    constexpr const char* names[] = {"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM"};
    return std::any_of(std::begin(names), std::end(names),
                       [](auto name) { return !qEnvironmentVariableIsEmpty(name); });
}
} // namespace

int main(int count, char** arguments)
{
    const bool hasDisplay = HasDisplay();
    const bool makesPicture =
        std::any_of(arguments, arguments + count,
                    [](std::string_view argument) { return argument.starts_with("--picture"); });
    if (makesPicture || !hasDisplay)
        qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(count, arguments);

    QCommandLineParser options;
    options.setApplicationDescription("Opens a live dating room at a simulated server.");
    options.addOptions(
        {{"room", "The room to open: 888 (the demo room) or 520.", "number"},
         {"host", "You may lead the date: take the host's seat."},
         {"picture",
          "Opens the room without a display, lets it run for a few seconds, and writes its window "
          "into a PNG file.",
          "file"},
         {"settings", "Who is signed in, and more; by default Corvane/Room.ini in the user's data folder.",
          "file"}});
    options.addHelpOption();
    options.process(application);
    try
    {
        if (!makesPicture && !hasDisplay)
            throw Failure{"There is no display for the window. --picture FILE does without one."};
        Run(options);
        return 0;
    }
    catch (const Failure& failure)
    {
        std::cerr << failure.what << std::endl;
        return 1;
    }
}
