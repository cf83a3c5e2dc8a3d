#include "Tests/Fixtures/TakenClipboard.h"

#include <QClipboard>
#include <QGuiApplication>

void TakeClipboardAwayOnce()
{
    QClipboard* const clipboard = QGuiApplication::clipboard();
    const auto take = [=] { clipboard->setText("another program's"); };
    QObject::connect(clipboard, &QClipboard::dataChanged, clipboard, take, Qt::SingleShotConnection);
}
