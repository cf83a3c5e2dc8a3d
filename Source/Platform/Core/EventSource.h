#pragma once

#include "Platform/Core/PlatformCore.h"

#include <map>
#include <tuple>

// An object that fires events.
struct IEventSrc : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{C89BF898-87DC-46D6-AF2E-D4D83F1A3A28}"_guid;

    // E_FAIL when the hook is a sink of other events. A sink counts once, however often it is added.
    virtual HRESULT AddSink(IUnknown* hook) = 0;
    virtual HRESULT RemoveSink(IUnknown* hook) = 0;
    // Where events go: to the sinks, and to the extensions on the events' point.
    virtual HRESULT SetFireMode(bool toSinks, bool toExtensions) = 0;
};

// Implements IEventSrc for one or more sets of events:
//
//     class ZRSeat final : public ComClass<IZRSeat, IEventSrcImpl<ZRSeatEvt>>
//     …
//     Fire(&ZRSeatEvt::OnUserChange, this, user);
template <class... EventSets>
class IEventSrcImpl : public IEventSrc
{
public:
    HRESULT AddSink(IUnknown* hook) override { return (Add<EventSets>(hook) || ...) ? S_OK : E_FAIL; }
    HRESULT RemoveSink(IUnknown* hook) override { return (Remove<EventSets>(hook) || ...) ? S_OK : E_FAIL; }
    HRESULT SetFireMode(bool toSinks, bool toExtensions) override
    {
        m_toSinks = toSinks;
        m_toExtensions = toExtensions;
        return S_OK;
    }

protected:
    // The source is held until all sinks have been called, since a handler may release it.
    template <class Events, class... Arguments, class... Values>
    void Fire(Event<Arguments...> Events::*event, Values&&... values)
    {
        const ComPtr<IEventSrc> held = this;
        if (m_toSinks)
            std::get<SinkList<Events>>(m_sinks).Fire(event, values...);
        if (m_toExtensions)
            Util::Core::FireExtensions(event, values...);
    }

private:
    template <class Events>
    bool Add(IUnknown* hook)
    {
        const auto sink = Query<Events>(hook);
        if (sink)
            std::get<SinkList<Events>>(m_sinks).Add(sink);
        return sink;
    }
    template <class Events>
    bool Remove(IUnknown* hook)
    {
        const auto sink = Query<Events>(hook);
        if (sink)
            std::get<SinkList<Events>>(m_sinks).Remove(sink);
        return sink;
    }

    std::tuple<SinkList<EventSets>...> m_sinks;
    bool m_toSinks = true;
    bool m_toExtensions = false;
};

// Listens to one set of events, from one source or, under keys, from several. The destructor leaves all
// sources.
template <class Events>
class EventSink : public SinkPtr<Events>
{
public:
    ~EventSink() { RemoveAllEvtSrc(); }

    // A second source under the same key is a mistake, unless `force` replaces the first.
    bool AddEvtSrc(IUnknown* source, uint32_t key, bool force = false)
    {
        if (force)
            RemoveEvtSrc(key);
        if (!source)
            return true;
        if (const auto old = GetEvtSrc(key))
        {
            if (IsSameObject(old, source))
                return true;
            KZAssertFormat(u"非空EvtSrc覆盖, key=%lu\n问题代码：%s\n%s 覆盖\n%s "
                           u"\n请先RemoveEvtSrc再SetEvtSrc,或使用不同的key来"
                           u"AddEvtSrc如果要强制覆盖老的EvtSrc，SetEvtSrc第二个参数设置为true",
                           key, Util::Misc::GetTypeName<Events>(), Util::Misc::GetTypeName(source),
                           Util::Misc::GetTypeName(old.Get()));
            return false;
        }
        const auto events = Query<IEventSrc>(source);
        if (!events || FAILED(events->AddSink(this->Get())))
        {
            KZAssertFormat(u"AddSink失败, key=%lu\n问题代码：%s\nevtSrc=%s \n", key,
                           Util::Misc::GetTypeName<Events>(), Util::Misc::GetTypeName(source));
            return false;
        }
        m_sources[key] = events;
        return true;
    }
    bool SetEvtSrc(IUnknown* source, bool force = false) { return AddEvtSrc(source, 0, force); }

    // Returns the source that was removed, or null.
    ComPtr<IEventSrc> RemoveEvtSrc(uint32_t key)
    {
        const auto found = m_sources.find(key);
        if (found == m_sources.end())
            return nullptr;
        const auto source = std::move(found->second);
        m_sources.erase(found);
        source->RemoveSink(this->Get());
        return source;
    }
    ComPtr<IEventSrc> ResetEvtSrc() { return RemoveEvtSrc(0); }
    void RemoveAllEvtSrc()
    {
        while (!m_sources.empty())
            RemoveEvtSrc(m_sources.begin()->first);
    }

    ComPtr<IEventSrc> GetEvtSrc(uint32_t key = 0) const
    {
        const auto found = m_sources.find(key);
        return found == m_sources.end() ? nullptr : found->second;
    }

private:
    std::map<uint32_t, ComPtr<IEventSrc>> m_sources;
};
