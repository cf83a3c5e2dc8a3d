#include "Platform/Windows/Shell.h"

#include "Platform/Core/Private/QtText.h"

#include <QProcess>
#include <QUrl>

static LinkOpener theOpener;

bool ShellExecuteW(std::u16string_view link)
{
    const QString text = View(link).toString();
    const QString scheme = QUrl(text).scheme();
    if (scheme.isEmpty() || scheme == "file")
        return false;
    // One argument of its own: nothing in a link can become an option or a command.
    return theOpener ? theOpener(link) : QProcess::startDetached("xdg-open", {text});
}

void SetLinkOpener(LinkOpener opener) { theOpener = std::move(opener); }
