#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Core/Log.h"

#include <cstring>
#include <memory>
#include <string_view>
#include <vector>

// An object on an extension point. It implements the interface whose id is that of the point.
struct KZExtension
{
    // Every extension is registered under the empty name, which accepts all events; one with a name would
    // accept only the event of that name.
    bool Accepts(const char* signature) const
    {
        return name.empty() || name == std::string_view(signature, std::strcspn(signature, "("));
    }

    std::string name;
    ComPtr<IUnknown> object;
};

struct IKZExtensionPoint : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{5B4C7B1E-4C1B-4E0B-9B0E-3D0E9B0F6A11}"_guid;

    // In order of registration.
    virtual const StableList<KZExtension>& Extensions() const = 0;
};

// The platform core: objects by class, services by id, extension points.
struct IKZCore : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{0E5C7A52-2C36-4C7B-8F0D-6F4B2B0C9E21}"_guid;

    virtual HRESULT CreateObject(const GUID& classId, const GUID& interfaceId, void** out) = 0;
    // The service's main interface, whose id is the service's; made on first request.
    virtual HRESULT GetService(const GUID& serviceId, void** out) = 0;
    virtual ComPtr<IKZExtensionPoint> GetExtensionPoint(const GUID& pointId) = 0;
    virtual HRESULT RegisterExtension(const GUID& pointId, std::string_view name, IUnknown* extension) = 0;
    virtual HRESULT UnregisterExtension(const GUID& pointId, IUnknown* extension) = 0;
};

// The core calls Init and Uninit for the services that it has made itself.
struct IKZComponent : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{5D206F0D-9BFE-4691-B1CE-1C7659BCAC0D}"_guid;

    virtual HRESULT Init() { return S_OK; }
    virtual HRESULT Uninit() { return S_OK; }
};

// A component that also offers an extension at a point.
struct IKZExtensionProvider : IKZComponent
{
    using Base = IKZComponent;
    static constexpr GUID iid = "{7C1D3A55-9F0E-4D1B-8C43-2B6A0F5D7E31}"_guid;

    virtual ComPtr<IUnknown> GetExtension(const GUID& pointId) = 0;
};

// Gives class objects by class id, as a module's `DllGetClassObject` does.
using ClassObjectSource = HRESULT (*)(const GUID& classId, const GUID& interfaceId, void** out);

struct IClassFactory : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{00000001-0000-0000-C000-000000000046}"_guid;

    virtual HRESULT CreateInstance(IUnknown* outer, const GUID& interfaceId, void** out) = 0;
    virtual HRESULT LockServer(bool lock) = 0;
};

// The core that a host creates and fills. It becomes the process's current core at once.
class KZCore final : public ComClass<IKZCore>
{
public:
    KZCore();
    ~KZCore() override;

    void AddClassObjects(ClassObjectSource source);
    void AddClass(const GUID& classId, ComPtr<IUnknown> (*create)());
    // A service of the host, or one that the core makes by class on first request.
    void AddService(const GUID& serviceId, IUnknown* service);
    void AddServiceClass(const GUID& serviceId, const GUID& classId);
    // Ends and lets go of all services and extensions.
    void Shutdown();

    HRESULT CreateObject(const GUID& classId, const GUID& interfaceId, void** out) override;
    HRESULT GetService(const GUID& serviceId, void** out) override;
    ComPtr<IKZExtensionPoint> GetExtensionPoint(const GUID& pointId) override;
    HRESULT RegisterExtension(const GUID& pointId, std::string_view name, IUnknown* extension) override;
    HRESULT UnregisterExtension(const GUID& pointId, IUnknown* extension) override;

private:
    struct State;
    std::unique_ptr<State> m_state;
};

// Access to the platform core. Nothing is cached; without a core every function asserts and gives nothing,
// but for UnregisterExtension, which is silent.
namespace Util::Core
{
// Null between the end of one core and the start of the next.
ComPtr<IKZCore> GetPlatformCore();
void SetPlatformCore(IKZCore* core);

bool CreateObject(const GUID& classId, const GUID& interfaceId, void** out);
bool GetService(const GUID& serviceId, void** out);
ComPtr<IKZExtensionPoint> GetExtensionPoint(const GUID& pointId);
bool RegisterExtension(const GUID& pointId, IUnknown* extension);
bool UnregisterExtension(const GUID& pointId, IUnknown* extension);

template <class I>
ComPtr<I> CreateObject(const GUID& classId = I::iid)
{
    void* object = nullptr;
    CreateObject(classId, I::iid, &object);
    return ComPtr<I>::Adopt(static_cast<I*>(object));
}

// A missing service is normal: the caller goes on without.
template <class I>
ComPtr<I> GetService()
{
    void* service = nullptr;
    GetService(I::iid, &service);
    return ComPtr<I>::Adopt(static_cast<I*>(service));
}

// Calls every extension on the event's point, whatever earlier ones answered. An extension whose owner has
// gone is taken off the point.
template <class Events, class... Arguments, class... Values>
void FireExtensions(Event<Arguments...> Events::*event, Values&&... values)
{
    static const ComPtr<Events> names = Make<Events>();
    const char* const signature = ((*names).*event).Signature();
    const Perf::Scope measured(u"*.ExtPt-CallExten<%s>", signature);
    if (const auto point = GetExtensionPoint(Events::iid))
        for (const KZExtension& extension : point->Extensions().All())
            if (extension.Accepts(signature) &&
                Call(Query<Events>(extension.object).Get(), event, values...) == E_UNEXPECTED)
                UnregisterExtension(Events::iid, extension.object);
}
} // namespace Util::Core

// Registers a sink on its extension point for as long as this object lives.
template <class Events>
class ExtensionPtr : public SinkPtr<Events>
{
public:
    ExtensionPtr() { Register(); }
    ~ExtensionPtr() { Unregister(); }

    void Register() { Util::Core::RegisterExtension(Events::iid, this->Get()); }
    void Unregister() { Util::Core::UnregisterExtension(Events::iid, this->Get()); }
};
