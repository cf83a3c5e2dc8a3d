#pragma once

#include "Platform/Com/ComClass.h"

// Points at an object without keeping it alive.
struct IWeakComRef : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{4FB2C84E-DADB-4A65-8EC4-8469DC4FE7DD}"_guid;

    // Null once the object has gone.
    virtual ComPtr<IUnknown> GetObject() = 0;
    virtual void Invalidate() = 0;
};

// An object that hands out weak references to itself.
struct IWeakableComObj : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{48CD6D58-897E-44B5-BC95-19C7529D3F15}"_guid;

    virtual ComPtr<IWeakComRef> GetWeakRef() = 0;
};

class WeakComRef : public ComClass<IWeakComRef>
{
public:
    static constexpr GUID clsid = "{537030EA-7C53-4DCD-A6C6-80CE08E12317}"_guid;

    ComPtr<IUnknown> GetObject() override { return m_comObj; }
    void Invalidate() override { m_comObj = nullptr; }
    void SetRef(IUnknown* object);

private:
    IUnknown* m_comObj = nullptr; // not counted
};

// Implements weak references for a class that lists it among its interfaces. The references turn empty at the
// last release, before any destructor runs.
template <class Interface = IWeakableComObj>
class IWeakableComObjImpl : public Interface
{
public:
    ComPtr<IWeakComRef> GetWeakRef() override
    {
        if (!m_weakRef)
        {
            m_weakRef = Make<WeakComRef>();
            m_weakRef->SetRef(Query<IUnknown>(this));
        }
        return m_weakRef;
    }

    // Code that asks for a reference later, such as in a destructor, gets one that is empty already.
    void OnLastRelease()
    {
        if (!m_weakRef)
            m_weakRef = Make<WeakComRef>();
        m_weakRef->Invalidate();
    }

private:
    ComPtr<WeakComRef> m_weakRef;
};

// A typed weak reference, for a class that must not keep the object alive:
//
//     WeakPtr<IZRProfilePlugin> m_profile = plugin;
//     if (const auto profile = m_profile.Lock()) …
template <class I>
class WeakPtr
{
public:
    WeakPtr() = default;
    WeakPtr(IUnknown* object)
    {
        if (const auto weakable = Query<IWeakableComObj>(object))
            m_weakRef = weakable->GetWeakRef();
    }

    ComPtr<I> Lock() const { return m_weakRef ? Query<I>(m_weakRef->GetObject()) : nullptr; }

private:
    ComPtr<IWeakComRef> m_weakRef;
};
