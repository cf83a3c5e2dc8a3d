#pragma once

#include "Platform/Com/Types.h"

#include <utility>

// The root of every interface. An interface derives from one other, names it as `Base`, and carries its own
// id as `iid`:
//
//     struct IZRSeat : IUnknown
//     {
//         using Base = IUnknown;
//         static constexpr GUID iid = "{...}"_guid;
//         virtual ComPtr<IZRUser> GetUser() = 0;
//     };
struct IUnknown
{
    static constexpr GUID iid = "{00000000-0000-0000-C000-000000000046}"_guid;

    // Gives the object as another of its interfaces, with one reference for the caller; null when it has
    // none.
    virtual HRESULT QueryInterface(const GUID& id, void** out) = 0;
    virtual uint32_t AddRef() = 0;
    virtual uint32_t Release() = 0;

protected:
    ~IUnknown() = default;
};

// Holds one reference to an object.
template <class T>
class ComPtr
{
public:
    ComPtr() = default;
    ComPtr(std::nullptr_t) {}
    ComPtr(T* object) : m_object(object)
    {
        if (m_object)
            m_object->AddRef();
    }
    ComPtr(const ComPtr& other) : ComPtr(other.m_object) {}
    ComPtr(ComPtr&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> ComPtr(const ComPtr<U>& other)
        : ComPtr(static_cast<T*>(other.Get()))
    {
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> ComPtr(ComPtr<U>&& other)
    noexcept : m_object(other.Detach()) {}
    ~ComPtr()
    {
        if (m_object)
            m_object->Release();
    }

    ComPtr& operator=(ComPtr other) noexcept
    {
        std::swap(m_object, other.m_object);
        return *this;
    }

    T* Get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    operator T*() const { return m_object; }

    // Takes over a reference that somebody already counted.
    static ComPtr Adopt(T* object)
    {
        ComPtr held;
        held.m_object = object;
        return held;
    }
    T* Detach() { return std::exchange(m_object, nullptr); }

private:
    T* m_object = nullptr;
};

// The object as another of its interfaces: null for a null object, or one that lacks it.
template <class I, class T>
ComPtr<I> Query(T* object)
{
    void* found = nullptr;
    if (object)
        object->QueryInterface(I::iid, &found);
    return ComPtr<I>::Adopt(static_cast<I*>(found));
}
template <class I, class T>
ComPtr<I> Query(const ComPtr<T>& object)
{
    return Query<I>(object.Get());
}

// Two pointers may name one object through different interfaces; its IUnknown tells.
inline bool IsSameObject(IUnknown* a, IUnknown* b)
{
    return a == b || (a && b && Query<IUnknown>(a).Get() == Query<IUnknown>(b).Get());
}
