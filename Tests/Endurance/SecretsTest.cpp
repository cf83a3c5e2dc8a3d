#include "Host/Services/HostLog.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "Tests/Fixtures/Monkey.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/PageDriver.h"
#include "Tests/Platform/OwnFolder.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QProcess>
#include <gmock/gmock.h>

namespace
{
// Of letters alone, which no escaping changes.
constexpr char16_t sessionKey[] = u"SecretOfTheSession";
constexpr char16_t payId[] = u"SecretOfThePayer";
constexpr char16_t payKey[] = u"SecretOfThePurse";
constexpr char signature[] = "SecretOfThePictures";

// As text, as wide text, in hexadecimal, and at each offset of Base64.
QByteArrayList FormsOfASecret()
{
    const QByteArray mark = "SecretOfThe";
    const QString wide = mark;
    QByteArrayList forms{mark, QByteArray(reinterpret_cast<const char*>(wide.utf16()), 2 * wide.size()),
                         mark.toHex(), mark.toHex().toUpper()};
    for (const qsizetype offset : {0, 1, 2})
        forms.push_back(mark.mid(offset, 9).toBase64());
    return forms;
}

// The web engine writes until its process ends, so the evening has one of its own, and a home of its own.
TEST(SecretsTest, NoneStandsInAnyFileAfterAnEveningWithAllLogsOn)
{
    const OwnFolder folder;
    const QString home = QString::fromStdU16String(folder.path);
    auto environment = QProcessEnvironment::systemEnvironment();
    for (const QString& name : environment.keys())
        if (name.startsWith("XDG_") || name.startsWith("GTEST_"))
            environment.remove(name);
    for (const char* name : {"HOME", "APPDATA", "TMPDIR", "XDG_RUNTIME_DIR"})
        environment.insert(name, home);
    QProcess evening;
    evening.setProcessEnvironment(environment);
    evening.setWorkingDirectory(home);
    evening.setProcessChannelMode(QProcess::MergedChannels);
    evening.setStandardOutputFile(home + "/output");
    evening.start(QCoreApplication::applicationFilePath(),
                  {"--gtest_filter=SecretsTest.DISABLED_*", "--gtest_also_run_disabled_tests"});
    ASSERT_TRUE(evening.waitForFinished(-1));
    EXPECT_TRUE(evening.exitStatus() == QProcess::NormalExit && evening.exitCode() == 0)
        << FS::ReadFile(folder.path + u"/output").value_or("");

    bool hasDetails = false;
    for (QDirIterator files(home, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); files.hasNext();)
    {
        QFile file(files.next());
        ASSERT_TRUE(file.open(QFile::ReadOnly)) << file.fileName().toStdString();
        const QByteArray content = file.fileName().toUtf8() + file.readAll();
        hasDetails = hasDetails || content.contains(" 4 RoomServer ");
        for (const QByteArray& form : FormsOfASecret())
            if (const qsizetype at = content.indexOf(form); at >= 0)
                ADD_FAILURE() << file.fileName().toStdString() << " has "
                              << content.mid(std::max<qsizetype>(0, at - 100), 140)
                                     .toPercentEncoding(" :/=&?")
                                     .toStdString();
    }
    EXPECT_TRUE(hasDetails) << "the log was not among the files";
}

// Each secret is used, and the server takes it; then the monkey goes on, on a bad line.
TEST(SecretsTest, DISABLED_TheEvening)
{
    const HostLog log(Util::Log::Detail);
    HostSettings settings;
    settings.sessionKey = sessionKey;
    settings.payAccount = {u"1", payId, payKey};
    settings.imageCredentials.userSignature = signature;
    settings.server = {.giftSwitch = true, .oldBalance = 300};
    {
        WholeProgram program(settings);
        ASSERT_TRUE(program.ClearTheWay());
        const Server::User& user = *program.server.FindUser(settings.uid);
        const Server::Wallet& wallet = program.server.Get<Server::WalletFeature>().Of(user);
        EXPECT_GE(wallet.balance, 300u) << "the old balance is moved";

        const auto click = [&](std::u16string_view name, const char* within = "") {
            return [=, &program]
            { EXPECT_TRUE(program.Click(name, within)) << Util::Convert::Utf8FromWS(name); };
        };
        const std::string head = user.profile.avatar();
        program.Perform({click(u"head", "/Profile/"), click(u"PeeragesHead"), click(u"btnSavePic"),
                         click(u"CloseBtn", "ProfileDetailWnd")});
        EXPECT_NE(user.profile.avatar(), head);

        const auto recharge = [&]
        {
            ASSERT_TRUE(FindWindow(u"PayWindow"));
            PageDriver page(FindWindow(u"PayWindow"));
            page.Click("#amount30");
            page.Click("#pay");
            EXPECT_TRUE(page.Shows("#paid", "30"));
        };
        ASSERT_TRUE(program.ClearTheWay());
        program.Perform({click(u"buyfinance"), recharge});
    }
    WholeProgram::LeavePagesEmpty();
    settings.room = Server::Demo::sideRoom;
    settings.server.balance = 50'000;
    WholeProgram program(settings);
    program.line.noise = NoisyServer::Bad;
    Monkey(1).Play(program, 300);
}
} // namespace
