#include "Platform/Core/NewGuid.h"

#include <QUuid>

std::u16string NewGuidText() { return QUuid::createUuid().toString().toUpper().toStdU16String(); }
