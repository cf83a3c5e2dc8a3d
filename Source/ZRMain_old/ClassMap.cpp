#include "ZRMain_old/ClassMap.h"

#include "VUdod/Base/Util/WeakComRef.h"

std::atomic<int32_t> moduleLockCount = 0;

namespace
{
// What the host makes counts as use of the module for as long as it lives.
template <class T>
class Counted final : public T
{
public:
    Counted() { ++moduleLockCount; }
    ~Counted() override { --moduleLockCount; }
};

template <class T>
constexpr ClassRow Row(std::string_view name)
{
    return {T::clsid, name, [] { return Query<IUnknown>(static_cast<T*>(Make<Counted<T>>().Get())); }};
}

constexpr ClassRow rows[] = {
    Row<WeakComRef>("WeakComRef"),
};
} // namespace

std::span<const ClassRow> ClassMap() { return rows; }

std::string ProgId(std::string_view className)
{
    constexpr size_t longest = 39;
    constexpr std::string_view version = ".1";
    std::string id = std::string(className) + "." + std::string(className);
    id.resize(std::min(id.size(), longest - version.size()));
    return id.append(version);
}
