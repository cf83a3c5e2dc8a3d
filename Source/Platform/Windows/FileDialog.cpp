#include "Platform/Windows/FileDialog.h"

#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Window.h"

#include <QFileDialog>
#include <QStandardPaths>
#include <QTimer>
#include <QWindow>

namespace
{
std::function<std::u16string()> chooser;

// For desktops that have no dialog of their own: that of Qt speaks English.
constexpr std::pair<QFileDialog::DialogLabel, std::u16string_view> labels[] = {
    {QFileDialog::LookIn, u"FileDialog_Folder"},
    {QFileDialog::FileName, u"FileDialog_Name"},
    {QFileDialog::FileType, u"FileDialog_Kind"},
    {QFileDialog::Accept, u"OK"},
    {QFileDialog::Reject, u"CANCEL"}};

QString Word(std::u16string_view key) { return QString::fromStdU16String(KZLoadString(key)); }
} // namespace

void CKZFileDialog::SetChooser(std::function<std::u16string()> newChooser)
{
    chooser = std::move(newChooser);
}

bool CKZFileDialog::DoModal()
{
    const ComPtr<IQVWin> owner = m_owner;
    m_file = chooser ? chooser() : AskUser();
    return !m_file.empty() && !(owner && owner->IsDestroyed());
}

std::u16string CKZFileDialog::AskUser()
{
    static QString folder = QStandardPaths::writableLocation(QStandardPaths::PicturesLocation);
    QFileDialog dialog(nullptr, Word(u"FileDialog_Title"), QDir(folder).exists() ? folder : QDir::homePath(),
                       QString::fromStdU16String(m_filter));
    for (const auto& [label, key] : labels)
        dialog.setLabelText(label, Word(key));
    dialog.setFileMode(QFileDialog::ExistingFile);
    dialog.setViewMode(QFileDialog::List); // the details have English headings
    dialog.winId();
    if (QVSurface* const surface = m_owner ? QVWindow::Of(*m_owner).Surface() : nullptr)
        dialog.windowHandle()->setTransientParent(surface->windowHandle());

    // The dialog runs a loop of its own, which hears of none of the reasons to close it. So a timer looks for
    // them.
    QTimer watch;
    watch.callOnTimeout(
        [&]
        {
            if (m_isCancelled || (m_owner && m_owner->IsDestroyed()) ||
                Util::Misc::GetMainThreadLoop()->HasEnded())
                static_cast<QDialog&>(dialog).reject();
        });
    watch.start(100);
    if (dialog.exec() != QDialog::Accepted)
        return {};
    folder = dialog.directory().path();
    return dialog.selectedFiles().value(0).toStdU16String();
}
