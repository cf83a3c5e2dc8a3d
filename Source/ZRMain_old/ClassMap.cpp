#include "ZRMain_old/ClassMap.h"

#include "VUdod/Base/Util/WeakComRef.h"
#include "VUdod_old/Kernel/UserMgr/ZRMyUser.h"
#include "VUdod_old/Kernel/UserMgr/ZRUser.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserBadgeInfo.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserMgr.h"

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
    return {T::clsid, name,
            []
            {
                void* object = nullptr;
                Make<Counted<T>>()->QueryInterface(IUnknown::iid, &object);
                return ComPtr<IUnknown>::Adopt(static_cast<IUnknown*>(object));
            }};
}

constexpr ClassRow rows[] = {
    Row<ZRUserMgr_old>("ZRUserMgr_old"),
    Row<WeakComRef>("WeakComRef"),
    Row<ZRUser>("ZRUser"),
    Row<ZRMyUser>("ZRMyUser"),
    Row<ZRUserBadgeInfo>("ZRUserBadgeInfo"),
    Row<ZRBadgeInfo>("ZRBadgeInfo"),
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
