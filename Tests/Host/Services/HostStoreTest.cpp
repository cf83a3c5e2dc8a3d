#include "Host/Services/HostStore.h"
#include "Platform/Core/Paths.h"
#include "Tests/Platform/OwnFolder.h"

#include <QCoreApplication>
#include <QProcess>
#include <gtest/gtest.h>
#include <iostream>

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

TEST(HostStoreTest, GivesNoDomainWhenItCannotBeOpened)
{
    const OwnFolder folder;
    FS::CreateDirectory(folder.path + u"/Corvane/ZR/Values.db");
    EXPECT_FALSE(Make<HostStore>()->OpenDomain(u"BootData"));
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
