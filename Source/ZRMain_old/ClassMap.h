#pragma once

#include "Platform/Com/ComClass.h"

#include <span>
#include <string>

// One class that the host and the platform core can create by its id.
struct ClassRow
{
    GUID classId;
    std::string_view name;
    ComPtr<IUnknown> (*create)();
};

// The creatable classes, in their fixed order. A class id met twice means the first row.
std::span<const ClassRow> ClassMap();

// "ZRSession.ZRSession.1": the second copy of the name is cut so that the whole has at most 39 characters.
std::string ProgId(std::string_view className);

// Objects of the class map and locked factories: while there are any, the module is in use.
extern std::atomic<int32_t> moduleLockCount;
