#include "Platform/Gui/IQVComboBox.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/Private/Window.h"

#include <QGenericPlugin>
#include <QGuiApplication>
#include <QLocalServer>
#include <QLocalSocket>
#include <QStyleHints>

#include <ranges>

namespace
{
QString TextOf(IQVElement& element)
{
    if (const auto list = Query<IQVComboBox>(&element))
        return QString::fromStdU16String(list->GetText());
    const auto text = Query<IQVText>(&element);
    return text ? QString::fromStdU16String(text->GetText()) : QString();
}

QVNode* Find(QVNode& node, QStringList path)
{
    if (node.hidden)
        return nullptr;
    if (QString::fromStdU16String(node.name) == path.first() || TextOf(node.element) == path.first())
        path.removeFirst();
    if (path.isEmpty())
        return node.IsCovered() ? nullptr : &node;
    for (const auto& child : node.children.All())
        if (QVNode* const found = Find(QVNode::Of(*child), path))
            return found;
    return nullptr;
}

// "WINDOW LEFT TOP RIGHT BOTTOM STATE TEXT", or nothing. The latest window is asked first.
QByteArray Describe(const QString& path)
{
    for (QVWindow* const window : QVWindow::All() | std::views::reverse)
        if (QVNode* const node = window->IsShown() ? Find(window->Root(), path.split('/')) : nullptr)
        {
            const auto [left, top, right, bottom] = node->element.GetScreenRect();
            return QString::asprintf("%lu %d %d %d %d %d ", uintptr_t(window->Handle()), left, top, right,
                                     bottom, node->state)
                       .toUtf8() +
                   TextOf(node->element).toUtf8().toPercentEncoding();
        }
    return {};
}
} // namespace

// Lets DesktopTest look into the real program, which has no code for this: the toolkit loads the probe as a
// plugin. A line on its socket names an element, and the probe answers where that is on the screen.
class Probe final : public QGenericPlugin
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID QGenericPluginFactoryInterface_iid FILE "Probe.json")

public:
    QObject* create(const QString&, const QString& socketFile) override
    {
        // The desktop of the tests has no setting for this time.
        if (const int time = qEnvironmentVariableIntValue("DOUBLE_CLICK_TIME"))
            QGuiApplication::styleHints()->setMouseDoubleClickInterval(time);
        auto* const server = new QLocalServer;
        connect(server, &QLocalServer::newConnection, [server] { Serve(server->nextPendingConnection()); });
        server->listen(socketFile);
        return server;
    }

private:
    static void Serve(QLocalSocket* socket)
    {
        connect(socket, &QLocalSocket::readyRead,
                [socket]
                {
                    while (socket->canReadLine())
                        socket->write(Describe(QString::fromUtf8(socket->readLine().chopped(1))) + '\n');
                });
    }
};

#include "Probe.moc"
