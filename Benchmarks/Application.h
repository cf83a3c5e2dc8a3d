#pragma once

#include <QApplication>
#include <QThreadPool>

// The one application of a benchmark program; the first to ask says whether its windows are on the display.
inline void StartApplication(bool onDisplay = false)
{
    static int count = 1;
    static char name[] = "benchmark";
    static char* arguments[] = {name, nullptr};
    if (qApp)
        return;
    if (!onDisplay)
        qputenv("QT_QPA_PLATFORM", "offscreen");
    new QApplication(count, arguments);
    QThreadPool::globalInstance()->setMaxThreadCount(1); // as in the program
}
