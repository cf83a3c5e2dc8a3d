#include <QCoreApplication>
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
