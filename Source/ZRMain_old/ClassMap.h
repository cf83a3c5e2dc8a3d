#pragma once

#include "Platform/Com/ComClass.h"

#include <span>
#include <string>

// A class that the host and the platform core can create by its id.
struct ClassRow
{
    GUID classId;
    std::string_view name;
    ComPtr<IUnknown> (*create)();
};

// The creatable classes, in their fixed order. If a class id occurs twice, the first row counts.
std::span<const ClassRow> ClassMap();
// Only for comparing: smaller for a class that stands earlier. npos for a name that has no place.
size_t PlaceInClassMap(std::string_view className);

// "ZRSession.ZRSession.1": the second copy of the name is cut so that the whole has at most 39 characters.
std::string ProgId(std::string_view className);

// Counts the objects of the class map and the locked factories. While there are any, the module is in use.
extern std::atomic<int32_t> moduleLockCount;

// An object that the host has created. While it lives, the module is in use.
template <class T>
class Counted final : public T
{
public:
    Counted() { ++moduleLockCount; }
    ~Counted() override { --moduleLockCount; }
};

template <class T>
constexpr ClassRow Row(std::string_view name, const GUID& classId = T::clsid)
{
    return {classId, name, [] { return Query<IUnknown>(Make<Counted<T>>()); }};
}

// The logic of a panel that has no behaviour apart from its control: a name and an id, and no class.
ClassRow PlainLogic(std::string_view name, const GUID& classId);

// Puts rows into the map while the module loads. Each feature has its own, in the Classes.cpp of its folder:
//
//     const ClassRows classes{Row<ZRHandsPlugin>("ZRHandsPlugin"), Row<ZRHandsPage>("ZRHandsPage")};
struct ClassRows
{
    ClassRows(std::initializer_list<ClassRow> rows);
};
