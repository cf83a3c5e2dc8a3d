#include "Platform/Windows/Shell.h"

#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Private/GivenEnvironment.h"
#include "Platform/Core/Private/QtText.h"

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

QProcessEnvironment OpenerEnvironment()
{
    QProcessEnvironment environment = GivenEnvironment();
    // These variables tell the desktop which start this was: that of our program, not of the one that we
    // open.
    environment.remove("DESKTOP_STARTUP_ID");
    environment.remove("XDG_ACTIVATION_TOKEN");
    return environment;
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
    opener->setProcessEnvironment(OpenerEnvironment());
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
