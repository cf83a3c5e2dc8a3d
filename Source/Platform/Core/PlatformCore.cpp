#include "Platform/Core/PlatformCore.h"

#include "Platform/Core/Log.h"

#include <map>
#include <unordered_map>

namespace
{
class ExtensionPoint final : public ComClass<IKZExtensionPoint>
{
public:
    const StableList<KZExtension>& Extensions() const override { return m_extensions; }

    // The same object counts once.
    HRESULT Add(std::string_view name, IUnknown* object, const GUID& pointId)
    {
        for (const KZExtension& known : m_extensions.All())
            if (known.object == object)
                return S_FALSE;
        void* answer = nullptr;
        if (const HRESULT result = object->QueryInterface(pointId, &answer); FAILED(result))
            return result;
        object->Release();
        m_extensions.Add({std::string(name), object});
        return S_OK;
    }

    HRESULT Remove(IUnknown* object)
    {
        const auto isIt = [=](const KZExtension& known) { return known.object == object; };
        return m_extensions.Remove(isIt) ? S_OK : S_FALSE;
    }

private:
    StableList<KZExtension> m_extensions;
};

// This pointer holds no reference, or the core would never be destroyed. Services that are released last may
// still ask for the core.
IKZCore* theCore = nullptr;
} // namespace

struct KZCore::State
{
    std::vector<ClassObjectSource> sources;
    std::unordered_map<GUID, ComPtr<IUnknown> (*)()> classes;
    std::unordered_map<GUID, ComPtr<IUnknown>> services;
    std::unordered_map<GUID, GUID> serviceClasses;
    std::vector<ComPtr<IKZComponent>> components;
    std::unordered_map<GUID, ComPtr<ExtensionPoint>> points;

    ExtensionPoint* Point(const GUID& id)
    {
        auto& point = points[id];
        if (!point)
            point = Make<ExtensionPoint>();
        return point;
    }
};

KZCore::KZCore() : m_state(std::make_unique<State>()) { Util::Core::SetPlatformCore(this); }

KZCore::~KZCore()
{
    Shutdown();
    if (theCore == this)
        Util::Core::SetPlatformCore(nullptr);
}

void KZCore::AddClassObjects(ClassObjectSource source) { m_state->sources.push_back(source); }
void KZCore::AddClass(const GUID& classId, ComPtr<IUnknown> (*create)())
{
    m_state->classes[classId] = create;
}
void KZCore::AddService(const GUID& serviceId, IUnknown* service) { m_state->services[serviceId] = service; }
void KZCore::AddServiceClass(const GUID& serviceId, const GUID& classId)
{
    m_state->serviceClasses[serviceId] = classId;
}

void KZCore::Shutdown()
{
    m_state->serviceClasses.clear();
    for (const auto& component : std::exchange(m_state->components, {}))
        component->Uninit();
    // Services that are released here unregister their extensions, and may ask for other services.
    const auto services = std::exchange(m_state->services, {});
}

HRESULT KZCore::CreateObject(const GUID& classId, const GUID& interfaceId, void** out)
{
    if (const auto known = m_state->classes.find(classId); known != m_state->classes.end())
    {
        const auto object = known->second();
        return object ? object->QueryInterface(interfaceId, out) : E_FAIL;
    }
    for (const ClassObjectSource source : m_state->sources)
    {
        void* found = nullptr;
        if (FAILED(source(classId, IClassFactory::iid, &found)))
            continue;
        const auto factory = ComPtr<IClassFactory>::Adopt(static_cast<IClassFactory*>(found));
        return factory->CreateInstance(nullptr, interfaceId, out);
    }
    return CLASS_E_CLASSNOTAVAILABLE;
}

HRESULT KZCore::GetService(const GUID& serviceId, void** out)
{
    if (const auto running = m_state->services.find(serviceId); running != m_state->services.end())
        return running->second->QueryInterface(serviceId, out);

    const auto known = m_state->serviceClasses.find(serviceId);
    if (known == m_state->serviceClasses.end())
        return E_FAIL;
    void* made = nullptr;
    if (const HRESULT result = CreateObject(known->second, IUnknown::iid, &made); FAILED(result))
        return result;
    const auto service = ComPtr<IUnknown>::Adopt(static_cast<IUnknown*>(made));
    m_state->services[serviceId] = service;
    if (const auto component = Query<IKZComponent>(service))
    {
        m_state->components.push_back(component);
        component->Init();
    }
    return service->QueryInterface(serviceId, out);
}

ComPtr<IKZExtensionPoint> KZCore::GetExtensionPoint(const GUID& pointId) { return m_state->Point(pointId); }

HRESULT KZCore::RegisterExtension(const GUID& pointId, std::string_view name, IUnknown* extension)
{
    if (!extension)
        return E_POINTER;
    return m_state->Point(pointId)->Add(name, extension, pointId);
}

HRESULT KZCore::UnregisterExtension(const GUID& pointId, IUnknown* extension)
{
    return m_state->Point(pointId)->Remove(extension);
}

namespace Util::Core
{
ComPtr<IKZCore> GetPlatformCore() { return theCore; }
void SetPlatformCore(IKZCore* core) { theCore = core; }

bool CreateObject(const GUID& classId, const GUID& interfaceId, void** out)
{
    const auto core = GetPlatformCore();
    if (!core)
        return KZAssert(u"!\"CreateObject时Util::Core::GetCurrentCore失败.\""), false;
    return SUCCEEDED(core->CreateObject(classId, interfaceId, out));
}

bool GetService(const GUID& serviceId, void** out)
{
    const auto core = GetPlatformCore();
    if (!core)
        return KZAssert(u"!\"GetService时Util::Core::GetCurrentCore失败.\""), false;
    return SUCCEEDED(core->GetService(serviceId, out));
}

ComPtr<IKZExtensionPoint> GetExtensionPoint(const GUID& pointId)
{
    const auto core = GetPlatformCore();
    if (!core)
        return KZAssert(u"!\"GetExtensionPoint时Util::Core::GetCurrentCore失败.\""), nullptr;
    return core->GetExtensionPoint(pointId);
}

bool RegisterExtension(const GUID& pointId, IUnknown* extension)
{
    const auto core = GetPlatformCore();
    if (!core)
        return KZAssert(u"!\"RegisterExtension时Util::Core::GetCurrentCore失败.\""), false;
    return SUCCEEDED(core->RegisterExtension(pointId, {}, extension));
}

bool UnregisterExtension(const GUID& pointId, IUnknown* extension)
{
    const auto core = GetPlatformCore();
    return core && SUCCEEDED(core->UnregisterExtension(pointId, extension));
}
} // namespace Util::Core
