#include "Host/HostProgram.h"
#include "Tests/Platform/OwnFolder.h"

#include <QCoreApplication>
#include <QProcess>
#include <dlfcn.h>
#include <gtest/gtest.h>

static void* LoadModule()
{
    return dlopen(qPrintable(QCoreApplication::applicationDirPath() + "/ZRMain_old.so"), RTLD_NOW);
}

TEST(TheModuleFile, OffersItsFunctionsByName)
{
    void* const module = LoadModule();
    ASSERT_TRUE(module) << dlerror();
    for (const char* name :
         {"DllCanUnloadNow", "DllGetClassObject", "DllRegisterServer", "DllUnregisterServer", "zrCanExit",
          "zrExit", "zrOnRecvMessage", "zrSetSendMessageHandler"})
        EXPECT_TRUE(dlsym(module, name)) << name;
}

TEST(TheWebEngine, IsLinkedByItsOwnLibraryAlone)
{
    const std::pair<const char*, bool> files[] = {
        {"room", false}, {"libplatform.so", false}, {"ZRMain_old.so", false}, {"platform_web.so", true}};
    for (const auto& [file, linksEngine] : files)
    {
        QProcess ldd;
        ldd.start("ldd", {QCoreApplication::applicationDirPath() + '/' + file});
        ASSERT_TRUE(ldd.waitForFinished() && ldd.exitCode() == 0) << file;
        EXPECT_EQ(ldd.readAll().contains("WebEngine"), linksEngine) << file;
    }
}

TEST(TheModuleFile, TellsTheProgramOfAServerThatDoesNotAnswer)
{
    const OwnFolder folder;
    AsyncTask::MessageLoop loop;
    RoomServer server;
    const auto module = reinterpret_cast<ClassObjectSource>(dlsym(LoadModule(), "DllGetClassObject"));
    HostProgram program({.uid = 0}, module, server, server);
    EXPECT_EQ(program.SavePicture(Util::Convert::Utf8FromWS(folder.path) + "/room.png"),
              "服务器没有回应，请检查网络");
}
