#include "Host/Services/HostStore.h"
#include "Tests/Platform/OwnFolder.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QImage>
#include <QProcess>
#include <gmock/gmock.h>

using testing::HasSubstr;

// The program that a person starts, in a process of its own.
TEST(RoomProgramTest, OpensARoomOrSaysWhatIsWrong)
{
    const OwnFolder folder;
    const QString ini = QString::fromStdU16String(folder.path) + "/settings.ini";
    const QString picture = QString::fromStdU16String(folder.path) + "/room.png";
    struct Case
    {
        QStringList arguments;
        const char* settings;
        int status;
        const char* says;
        std::pair<QString, QString> variable = {"LANG", "C.UTF-8"};
    };
    const QStringList withSettings{"--picture", picture, "--settings", ini};
    const Case cases[] = {
        {{"--picture", picture}, "", 0, ""},
        {{"--picture", picture, "--host"}, "", 0, ""},
        {{"--picture", picture, "--room", "5"}, "", 1, "has no room 5"},
        {{"--picture", picture, "--room", "a"}, "", 1, "\"a\" is no room number"},
        {{"520", "--picture", picture}, "", 1, "\"520\" is no option"},
        {{"--picture", "/nowhere/room.png"}, "", 1, "there is no folder"},
        {{}, "", 1, "There is no display"},
        {withSettings, "[Host]\nRoom = 7\n", 1, "has no room 7"},
        {withSettings, "[User]\nUid = me\n", 1, "\"Uid\" in [User] has to be a number"},
        {withSettings, "[User]\nPassword = secret\n", 1, "there is no setting \"Password\" in [User]"},
        {withSettings, "[User]\nUid = 0\n", 1, "line 2: \"Uid\" in [User] has to be"},
        {{"--settings", "nowhere.ini", "--picture", picture}, "", 1, "nowhere.ini cannot be read"},
        {{"--\x1B[2J"}, "", 1, "Unknown option '?[2J'. --help"},
        {{}, "", 1, "The display \":59999\" cannot be opened", {"DISPLAY", ":59999"}},
        {{"--help"}, "", 0, "我要当主持", {"DISPLAY", ":59999"}},
        {{"--picture", picture}, "", 0, "/Corvane cannot be written", {"APPDATA", ini}},
    };
    for (const Case& test : cases)
    {
        FS::WriteFile(ini.toStdU16String(), test.settings);
        QProcess program;
        auto environment = QProcessEnvironment::systemEnvironment();
        environment.insert("APPDATA", QString::fromStdU16String(folder.path));
        for (const char* display : {"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM"})
            environment.remove(display);
        environment.insert(test.variable.first, test.variable.second);
        program.setProcessEnvironment(environment);
        program.setProcessChannelMode(QProcess::MergedChannels);
        program.start(QCoreApplication::applicationDirPath() + "/room", test.arguments);
        ASSERT_TRUE(program.waitForFinished(120'000));
        const std::string output = program.readAll().toStdString();
        EXPECT_EQ(program.exitStatus(), QProcess::NormalExit) << output;
        EXPECT_EQ(program.exitCode(), test.status) << output;
        EXPECT_THAT(output, HasSubstr(test.says));
        if (test.status != 0)
        {
            EXPECT_EQ(std::ranges::count(output, '\n'), 1) << output;
        }
        EXPECT_EQ(output.find("secret"), std::string::npos);
    }
    const QImage window(picture);
    EXPECT_GT(window.width(), 800);
    const auto store = Make<HostStore>();
    EXPECT_NE(store->OpenDomain(u"Server")->GetInt("webPort"), 0) << "this is not the program's store";
    EXPECT_EQ(store->OpenDomain(u"NewbieGuide")->GetInt("GuideShown"), 0)
        << "a picture has used the guide up";

    QSet<QByteArray> downloads;
    for (QDirIterator files(QString::fromStdU16String(folder.path), QDir::Files,
                            QDirIterator::Subdirectories);
         files.hasNext();)
        if (QFile file(files.next()); file.fileName().contains("DownloadCache") && file.open(QFile::ReadOnly))
        {
            const QByteArray content = file.readAll();
            EXPECT_FALSE(downloads.contains(content)) << "a later start has fetched the same picture again";
            downloads.insert(content);
        }
    EXPECT_GT(downloads.size(), 5);
}
