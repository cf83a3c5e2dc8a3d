// empty_window WIDTH HEIGHT: the least that a Qt program with a window can be. Host/StartBenchmark.cpp starts
// it beside ours.
#include <QApplication>
#include <QWidget>

int main(int count, char** arguments)
{
    const QApplication application(count, arguments);
    QWidget window(nullptr, Qt::FramelessWindowHint);
    window.resize(QApplication::arguments().value(1).toInt(), QApplication::arguments().value(2).toInt());
    window.show();
    return QApplication::exec();
}
