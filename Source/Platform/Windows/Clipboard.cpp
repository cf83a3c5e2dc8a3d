#include "Platform/Windows/Clipboard.h"

#include <QClipboard>
#include <QGuiApplication>

namespace
{
QClipboard* Clipboard()
{
    return qobject_cast<QGuiApplication*>(QCoreApplication::instance()) ? QGuiApplication::clipboard()
                                                                        : nullptr;
}
} // namespace

bool SetClipboardText(std::u16string_view text)
{
    QClipboard* const clipboard = Clipboard();
    if (!clipboard)
        return false;
    clipboard->setText(QStringView(text).toString());
    return clipboard->text() == QStringView(text);
}

std::u16string GetClipboardText()
{
    const QClipboard* const clipboard = Clipboard();
    return clipboard ? clipboard->text().toStdU16String() : std::u16string();
}
