#pragma once

#include <QProcessEnvironment>

// The environment with which this program was started. Programs that it starts itself get this one, without
// the variables that we set for the toolkit. The first call makes the copy, so call this before you set a
// variable.
inline const QProcessEnvironment& GivenEnvironment()
{
    static const QProcessEnvironment given = QProcessEnvironment::systemEnvironment();
    return given;
}
