#include "Platform/Windows/Shell.h"

#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Private/QtText.h"

#include <QFile>
#include <QProcess>
#include <QUrl>

#include <unistd.h>

namespace
{
LinkOpener theOpener;
LinkFailure theFailure;

void TellFailure(const QString& link)
{
    if (AsyncTask::MessageLoop* const loop = Util::Misc::GetMainThreadLoop())
        loop->PostTask([link] { theFailure ? theFailure(link.toStdU16String()) : void(); });
}

// The environment with which this program was started. Since then, variables were set that the toolkit needs
// here, and that would change another program.
QProcessEnvironment GivenEnvironment()
{
    QProcessEnvironment given;
    QFile file("/proc/self/environ");
    if (file.open(QIODevice::ReadOnly))
        for (const QByteArray& variable : file.readAll().split('\0'))
            if (const qsizetype end = variable.indexOf('='); end > 0)
                given.insert(QString::fromLocal8Bit(variable.first(end)),
                             QString::fromLocal8Bit(variable.sliced(end + 1)));
    // These belong to our own start.
    given.remove("DESKTOP_STARTUP_ID");
    given.remove("XDG_ACTIVATION_TOKEN");
    return given;
}

// The opener tells by its exit status whether it found a program for the link. But it may also become that
// program, which must outlive us: so the opener has no parent that would end it, and a session of its own,
// out of the reach of Ctrl-C.
bool StartOpener(const QString& link)
{
    auto* const opener = new QProcess;
    opener->setStandardInputFile(QProcess::nullDevice());
    opener->setStandardOutputFile(QProcess::nullDevice());
    opener->setStandardErrorFile(QProcess::nullDevice());
    opener->setProcessEnvironment(GivenEnvironment());
    opener->setChildProcessModifier([] { setsid(); });
    QObject::connect(opener, &QProcess::finished,
                     [=](int status)
                     {
                         opener->deleteLater();
                         if (status != 0)
                             TellFailure(link);
                     });
    // The link is an argument of its own, so nothing in it can become an option or a command.
    opener->start("xdg-open", {link});
    if (opener->waitForStarted())
        return true;
    delete opener;
    TellFailure(link);
    return false;
}
} // namespace

bool ShellExecuteW(std::u16string_view link)
{
    const QString text = View(link).toString();
    const QString scheme = QUrl(text).scheme();
    if (scheme.isEmpty() || scheme == "file")
        return false;
    return theOpener ? theOpener(link) : StartOpener(text);
}

void SetLinkOpener(LinkOpener opener) { theOpener = std::move(opener); }
void SetLinkFailure(LinkFailure tell) { theFailure = std::move(tell); }
