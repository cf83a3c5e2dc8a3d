#include "Host/HostClient.h"
#include "Host/HostLog.h"
#include "Host/Server/Crowd.h"
#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/Messages.h"
#include "VUdod_old/Protocol/room.pb.h"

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

// Asks the server to let the signed-in user in, and says what became of it.
void EnterRoom(HostClient& host, uint32_t showNo)
{
    mavu::love::EnterRoomReq request;
    request.set_room_id(0);
    request.set_uid(host.settings.uid);
    request.set_value_3(0);
    request.set_value_4(0);
    request.set_show_no(showNo);

    std::string failure = "The server does not answer.";
    bool isDone = false;
    const auto sink = Make<IZRNetSendSink>();
    sink->OnTimeOut = [&](IKZBuffer*, uint32_t) { isDone = true; };
    sink->OnRecvReply = [&](IKZBuffer* reply, IKZBuffer*, uint32_t, uint32_t code, std::u16string_view)
    {
        isDone = true;
        mavu::love::EnterRoomRsp room;
        if (code != ErrorCode::Success)
            failure = "The server refuses the entry to room " + std::to_string(showNo) + " (code " +
                      std::to_string(code) + ").";
        else if (!ParseMessage(room, reply->GetData(), reply->GetSize()))
            failure = "The server's answer cannot be read.";
        else
        {
            failure.clear();
            std::cout << "The simulated server answers: user " << host.settings.uid << " is in \""
                      << room.room_info().name() << "\" with " << room.room_info().value_2() << " people and "
                      << room.dating_info().vip_users_size() << " seats.\n";
        }
    };
    if (FAILED(host.channel->Send(Make<IKZBuffer>(request.SerializeAsString()), Command::EnterRoom, 0, sink)))
        throw Failure{"The server takes no connection."};
    host.loop.RunUntil([&] { return isDone; });
    if (!failure.empty())
        throw Failure{failure};
}

void Run(const QCommandLineParser& options)
{
    const HostSettings settings = LoadSettings(options.value("settings"));
    const HostLog log;
    AsyncTask::MessageLoop loop;

    constexpr uint32_t showNo = 888;
    RoomServer server;
    Server::Room& room = server.AddRoom({.id = 10888, .showNo = showNo, .name = "Demo room"});
    const Server::Crowd crowd(server, room, {});

    HostClient host(settings, LoadModule(), server);
    std::cout << "The room module is loaded.\n";
    for (const auto& [name, runs] : host.StartModuleServices())
        std::cout << (runs ? "  runs:          " : "  not built yet: ") << name << "\n";
    EnterRoom(host, showNo);
}
} // namespace

int main(int count, char** arguments)
{
    const QApplication application(count, arguments);
    QCommandLineParser options;
    options.setApplicationDescription("Loads the room module and lets it talk to a simulated room server.");
    options.addOption({"settings",
                       "Who is signed in, and more; by default Corvane/Room.ini in the user's data folder.",
                       "file"});
    options.addHelpOption();
    options.process(application);
    try
    {
        Run(options);
        return 0;
    }
    catch (const Failure& failure)
    {
        std::cerr << failure.what << std::endl;
        return 1;
    }
}
