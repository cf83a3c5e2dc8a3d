#include "Tests/Platform/OwnFolder.h"

#include <QCoreApplication>
#include <QProcess>
#include <gmock/gmock.h>

using testing::HasSubstr;

// The program that a person starts, in a process of its own.
TEST(RoomProgramTest, SaysWhatWorksAndWhatIsWrong)
{
    const OwnFolder folder;
    const std::u16string ini = folder.path + u"/settings.ini";
    struct Case
    {
        QStringList arguments;
        const char* settings;
        int status;
        const char* says;
    };
    const QStringList withSettings{"--settings", QString::fromStdU16String(ini)};
    const Case cases[] = {
        {{}, "", 0, "user 1001 is in \"Demo room\""},
        {withSettings, "[user]\nuid = 1234\n", 0, "user 1234 is in \"Demo room\""},
        {withSettings, "[User]\nUid = me\n", 1, "\"Uid\" in [User] has to be a number"},
        {withSettings, "[User]\nPassword = secret\n", 1, "there is no setting \"Password\" in [User]"},
        {withSettings, "[User]\nUid = 0\n", 1, "takes no connection"},
        {{"--settings", "nowhere.ini"}, "", 1, "nowhere.ini cannot be read"},
        {{"--help"}, "", 0, "--settings"},
    };
    for (const Case& test : cases)
    {
        FS::WriteFile(ini, test.settings);
        QProcess program;
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert("APPDATA", QString::fromStdU16String(folder.path));
        program.setProcessEnvironment(environment);
        program.setProcessChannelMode(QProcess::MergedChannels);
        program.start(QCoreApplication::applicationDirPath() + "/room", test.arguments);
        ASSERT_TRUE(program.waitForFinished(120'000));
        const std::string output = program.readAll().toStdString();
        EXPECT_EQ(program.exitStatus(), QProcess::NormalExit) << output;
        EXPECT_EQ(program.exitCode(), test.status) << output;
        EXPECT_THAT(output, HasSubstr(test.says));
        EXPECT_EQ(output.find("secret"), std::string::npos);
    }
}
