#pragma once

#include "Platform/Com/Unknown.h"

#include <atomic>

namespace ComDetail
{
// Looks for the id in the interface, then in those that it extends.
template <class I>
void* AnswerAs(I* self, const GUID& id)
{
    if (id == I::iid)
        return self;
    if constexpr (requires { typename I::Base; })
        return AnswerAs<typename I::Base>(self, id);
    return nullptr;
}

// References taken and given back while an object is destroyed must not bring its count to zero again.
constexpr uint32_t parkedCount = 1u << 30;
} // namespace ComDetail

// A class lists the interfaces it offers; query and reference count follow. A mixin that implements an
// interface stands in the list like the interface itself, and hears of the last release, before any
// destructor runs, when it has an `OnLastRelease`.
template <class... Interfaces>
class ComClass : public Interfaces...
{
public:
    HRESULT QueryInterface(const GUID& id, void** out) override
    {
        if (!out)
            return E_POINTER;
        *out = FindInterface(id);
        if (!*out)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    uint32_t AddRef() override { return m_references.fetch_add(1, std::memory_order_relaxed) + 1; }
    uint32_t Release() override
    {
        const uint32_t left = m_references.fetch_sub(1, std::memory_order_acq_rel) - 1;
        if (left == 0)
        {
            m_references = ComDetail::parkedCount;
            (TellLastRelease<Interfaces>(), ...);
            delete this;
        }
        return left;
    }

protected:
    ComClass() = default;
    virtual ~ComClass() = default;
    ComClass(const ComClass&) = delete;
    ComClass& operator=(const ComClass&) = delete;

    // An object answers IUnknown with one pointer, whichever interface was asked.
    virtual void* FindInterface(const GUID& id)
    {
        void* found = nullptr;
        if (id == IUnknown::iid)
            ((found = found ? found : static_cast<IUnknown*>(static_cast<Interfaces*>(this))), ...);
        else
            ((found = found ? found : ComDetail::AnswerAs<Interfaces>(this, id)), ...);
        return found;
    }

private:
    template <class I>
    void TellLastRelease()
    {
        if constexpr (requires(I & part) { part.OnLastRelease(); })
            static_cast<I*>(this)->OnLastRelease();
    }

    std::atomic<uint32_t> m_references{1};
};

// A final class that is found by its own id, besides that of the interface it extends.
template <class Class, class Interface = IUnknown>
class ComSelf : public ComClass<Interface>
{
protected:
    void* FindInterface(const GUID& id) override
    {
        return id == Class::iid ? static_cast<Class*>(this) : ComClass<Interface>::FindInterface(id);
    }
};

// Extends a class by more interfaces.
template <class Class, class... Interfaces>
class ComSubclass : public Class, public Interfaces...
{
public:
    using Class::Class;

    HRESULT QueryInterface(const GUID& id, void** out) override { return Class::QueryInterface(id, out); }
    uint32_t AddRef() override { return Class::AddRef(); }
    uint32_t Release() override { return Class::Release(); }

protected:
    void* FindInterface(const GUID& id) override
    {
        void* found = Class::FindInterface(id);
        ((found = found ? found : ComDetail::AnswerAs<Interfaces>(this, id)), ...);
        return found;
    }
};

// A class that extends another one by an interface of its own:
//
//     struct IZRSeatCtrl : ComExtension<IZRSeatCtrl, IQVControl>
//     {
//         static constexpr GUID iid = "{...}"_guid;
//         virtual ComPtr<IZRSeat> GetSeat() = 0;
//     };
template <class Class, class Parent>
class ComExtension : public Parent
{
public:
    using Base = Parent;
    using Parent::Parent;

protected:
    void* FindInterface(const GUID& id) override
    {
        return id == Class::iid ? static_cast<Class*>(this) : Parent::FindInterface(id);
    }
};

// Makes an object; its first reference belongs to the caller.
template <class T, class... Arguments>
ComPtr<T> Make(Arguments&&... arguments)
{
    return ComPtr<T>::Adopt(new T(std::forward<Arguments>(arguments)...));
}
