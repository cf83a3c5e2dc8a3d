#include <QCoreApplication>
#include <QProcess>
#include <dlfcn.h>
#include <gtest/gtest.h>

TEST(TheModuleFile, OffersItsFunctionsByName)
{
    const std::string file = (QCoreApplication::applicationDirPath() + "/ZRMain_old.so").toStdString();
    void* const module = dlopen(file.c_str(), RTLD_NOW);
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
