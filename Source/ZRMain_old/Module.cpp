#include "ZRMain_old/Module.h"

#include "Platform/Core/PlatformCore.h"
#include "VUdod/Base/Util/Shell.h"
#include "VUdod/Include/ZR/Core/IZRShellService.h"
#include "ZRMain_old/ClassMap.h"

#include <unordered_map>

namespace
{
class ClassFactory final : public ComClass<IClassFactory>
{
public:
    explicit ClassFactory(const ClassRow& row) : m_row(row) {}

    HRESULT CreateInstance(IUnknown* outer, const GUID& interfaceId, void** out) override
    {
        if (!out)
            return E_POINTER;
        *out = nullptr;
        if (outer)
            return CLASS_E_NOAGGREGATION;
        return m_row.create()->QueryInterface(interfaceId, out);
    }
    HRESULT LockServer(bool lock) override
    {
        moduleLockCount += lock ? 1 : -1;
        return S_OK;
    }

private:
    const ClassRow& m_row;
};

// The factories live as long as the process, whose last objects may still ask for them.
ClassFactory* FindFactory(const GUID& classId)
{
    static const auto* const factories = []
    {
        auto* const byId = new std::unordered_map<GUID, ComPtr<ClassFactory>>;
        for (const ClassRow& row : ClassMap())
            byId->emplace(row.classId, Make<ClassFactory>(row));
        return byId;
    }();
    const auto found = factories->find(classId);
    return found == factories->end() ? nullptr : found->second.Get();
}

void* sendMessageHandler = nullptr;
} // namespace

HRESULT DllGetClassObject(const GUID& classId, const GUID& interfaceId, void** out)
{
    if (!out)
        return E_POINTER;
    *out = nullptr;
    ClassFactory* const factory = FindFactory(classId);
    return factory ? factory->QueryInterface(interfaceId, out) : CLASS_E_CLASSNOTAVAILABLE;
}

HRESULT DllCanUnloadNow() { return moduleLockCount == 0 ? S_OK : S_FALSE; }

HRESULT DllRegisterServer() { return S_OK; }
HRESULT DllUnregisterServer() { return S_OK; }

int32_t zrCanExit()
{
    const auto shell = Util::Shell::GetShell();
    return shell ? shell->CanExit() : 1;
}

void zrExit() { Util::Shell::PostQuitEvent(false); }

void zrOnRecvMessage(const char16_t* text)
{
    const auto shell = Util::Shell::GetShell();
    if (shell && text)
        shell->RecvMessage(text);
}

void zrSetSendMessageHandler(void* handler) { sendMessageHandler = handler; }
