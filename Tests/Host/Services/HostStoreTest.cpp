#include "Host/Services/HostStore.h"
#include "Platform/Core/Paths.h"
#include "Tests/Platform/OwnFolder.h"

#include <QCoreApplication>
#include <QProcess>
#include <gtest/gtest.h>

#include <csignal>
#include <iostream>
#include <sys/resource.h>

TEST(HostStoreTest, KeepsTheValuesOfEachDomain)
{
    const OwnFolder folder;
    {
        const auto store = Make<HostStore>();
        const auto domain = store->OpenDomain(u"BootData");
        EXPECT_EQ(domain->GetInt("cycle", 7), 7);
        EXPECT_TRUE(domain->SetInt("cycle", int32_t(0xFFFFFFFF)));
        EXPECT_TRUE(domain->SetInt("cycle", 2));
        EXPECT_TRUE(domain->SetText("player", u"音乐 '\"; DROP TABLE entries"));
        EXPECT_EQ(store->OpenDomain(u"Other")->GetInt("cycle"), 0);
    }
    const auto domain = Make<HostStore>()->OpenDomain(u"BootData");
    EXPECT_EQ(domain->GetInt("cycle"), 2);
    EXPECT_EQ(domain->GetText("player"), u"音乐 '\"; DROP TABLE entries");
    EXPECT_EQ(domain->GetText("cycle"), u"");
    EXPECT_EQ(domain->GetInt("player", 5), 5);
}

TEST(HostStoreTest, PutsADamagedFileAsideAndBeginsANewOne)
{
    const OwnFolder folder;
    const std::u16string path = folder.path + u"/Corvane/ZR/Values.db";
    const auto store = [](int32_t number)
    {
        const auto domain = Make<HostStore>()->OpenDomain(u"BootData");
        ASSERT_TRUE(domain);
        for (int32_t value = 0; value < 1000; ++value)
            EXPECT_TRUE(domain->SetInt(std::to_string(value), number));
        EXPECT_EQ(domain->GetInt("999"), number);
    };
    store(1);
    const std::string sound = FS::ReadFile(path).value();
    std::string broken = sound;
    broken.replace(4096, 4096, 4096, 'x'); // the whole second page
    for (const std::string& content : {std::string(5000, 'x'), broken})
    {
        ASSERT_TRUE(FS::WriteFile(path, content));
        store(2);
        EXPECT_TRUE(FS::DeleteFile(path + u".damaged"));
    }
}

// Such a file reports no error: it has lost some values, and loses others at each start.
TEST(HostStoreTest, LosesNothingMoreAfterItsFileWasCut)
{
    const OwnFolder folder;
    const std::u16string path = folder.path + u"/Corvane/ZR/Values.db";
    constexpr int32_t count = 100;
    const auto store = [](int32_t number)
    {
        const auto domain = Make<HostStore>()->OpenDomain(u"BootData");
        for (int32_t value = 0; value < count; ++value)
            EXPECT_TRUE(domain->SetInt(std::to_string(value), number));
    };
    store(1);
    const std::string sound = FS::ReadFile(path).value();
    for (const size_t missing : {400, 800, 1200, 4000})
    {
        ASSERT_TRUE(FS::WriteFile(path, sound.substr(0, sound.size() - missing)));
        store(2);
        const auto domain = Make<HostStore>()->OpenDomain(u"BootData");
        int32_t lost = 0;
        for (int32_t value = 0; value < count; ++value)
            lost += domain->GetInt(std::to_string(value)) != 2;
        EXPECT_EQ(lost, 0) << missing;
    }
}

TEST(HostStoreTest, GivesNoDomainWhileItCannotBeOpened)
{
    const OwnFolder folder;
    const std::u16string path = folder.path + u"/Corvane/ZR/Values.db";
    const auto store = Make<HostStore>();
    FS::CreateDirectory(path);
    EXPECT_FALSE(store->OpenDomain(u"BootData"));
    FS::DeleteDirectory(path);

    // A limit for the size of files does what a full disk does.
    const auto ignoring = std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual = {};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit nothing{0, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &nothing);
    const bool isOpen = store->OpenDomain(u"BootData") != nullptr;
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, ignoring);
    EXPECT_FALSE(isOpen);

    const auto domain = store->OpenDomain(u"BootData");
    ASSERT_TRUE(domain);
    EXPECT_TRUE(domain->SetInt("cycle", 2));
    EXPECT_EQ(domain->GetInt("cycle"), 2);
}

// The process that the next test kills: it tells each number after it has been stored.
TEST(HostStoreTest, DISABLED_StoresUntilKilled)
{
    const auto domain = Make<HostStore>()->OpenDomain(u"Kill");
    for (int32_t number = 1; domain->SetInt("number", number); ++number)
        std::cout << "stored " << number << std::endl;
}

TEST(HostStoreTest, AKilledProcessLosesNothingThatWasReportedAsStored)
{
    const OwnFolder folder;
    for (const int lines : {1, 50, 400})
    {
        QProcess child;
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert("APPDATA", QString::fromStdU16String(folder.path));
        // With these variables, the child would leave its only test to another shard.
        environment.remove("GTEST_TOTAL_SHARDS");
        environment.remove("GTEST_SHARD_INDEX");
        child.setProcessEnvironment(environment);
        child.start(
            QCoreApplication::applicationFilePath(),
            {"--gtest_also_run_disabled_tests", "--gtest_filter=HostStoreTest.DISABLED_StoresUntilKilled"});
        int32_t told = 0;
        const auto read = [&]
        {
            while (child.canReadLine())
                if (const QByteArray line = child.readLine(); line.startsWith("stored "))
                    told = line.mid(7).toInt();
        };
        while (told < lines && child.waitForReadyRead())
            read();
        child.kill();
        child.waitForFinished();
        read();

        ASSERT_GE(told, lines);
        EXPECT_GE(Make<HostStore>()->OpenDomain(u"Kill")->GetInt("number"), told);
    }
}
