#pragma once

#include <QProcessEnvironment>

// The environment with which this program was started, for the programs that it starts itself: variables that
// the toolkit needs here would change them. The first call makes the copy, so whoever is the first to set a
// variable calls this before.
inline const QProcessEnvironment& GivenEnvironment()
{
    static const QProcessEnvironment given = QProcessEnvironment::systemEnvironment();
    return given;
}
