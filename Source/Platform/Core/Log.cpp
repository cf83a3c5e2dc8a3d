#include "Platform/Core/Log.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Text.h"

#include <algorithm>
#include <chrono>
#include <cxxabi.h>
#include <memory>
#include <mutex>
#include <unistd.h>
#include <vector>

namespace
{
// The module's exports may be called, and may log, on any thread.
struct Listeners
{
    std::mutex lock;
    struct Entry
    {
        Util::Log::Listener listener;
        uint32_t upTo;
    };

    std::vector<std::shared_ptr<const Entry>> all;
};

Listeners& TheListeners()
{
    static Listeners* const listeners = new Listeners; // outlives every static object that logs at its end
    return *listeners;
}

// "HRESULT ZRSession::Start(uint64_t, …)" gives "ZRSession::Start".
std::string MethodName(std::string_view function)
{
    int depth = 0;
    size_t start = 0;
    size_t at = 0;
    for (; at < function.size(); ++at)
    {
        const char c = function[at];
        if (c == '<')
            ++depth;
        else if (c == '>')
            --depth;
        else if (depth == 0 && c == ' ')
            start = at + 1;
        else if (depth == 0 && c == '(')
            break;
    }
    return std::string(function.substr(start, at - start));
}
} // namespace

namespace Util::Log
{
std::atomic<uint32_t> heardLevel = 0;

std::function<void()> Listen(Listener listener, uint32_t upTo)
{
    Listeners& listeners = TheListeners();
    const auto held = std::make_shared<const Listeners::Entry>(std::move(listener), upTo);
    const std::lock_guard guard(listeners.lock);
    listeners.all.push_back(held);
    heardLevel = std::max(heardLevel.load(), upTo);
    return [held]
    {
        Listeners& listeners = TheListeners();
        const std::lock_guard guard(listeners.lock);
        std::erase(listeners.all, held);
        heardLevel = 0;
        for (const auto& entry : listeners.all)
            heardLevel = std::max(heardLevel.load(), entry->upTo);
    };
}

void WriteV(uint32_t level, const Tag& tag, std::u16string_view format, std::span<const FormatValue> values)
{
    const uint64_t now = Clock::Now64();
    const tagLogObj record{
        .level = level,
        .line = tag.place.line(),
        .threadId = uint32_t(gettid()),
        .tickCount = uint32_t(now),
        .time = Clock::UnixMilliseconds() / 1000,
        .counter =
            level >= Detail ? uint64_t(std::chrono::steady_clock::now().time_since_epoch().count()) : 0,
        .file = tag.place.file_name(),
        .method = MethodName(tag.place.function_name()),
        .tag = tag.name,
        .text = FormatText(format, values),
    };
    std::vector<std::shared_ptr<const Listeners::Entry>> listeners;
    {
        const std::lock_guard guard(TheListeners().lock);
        listeners = TheListeners().all;
    }
    for (const auto& entry : listeners)
        if (level <= entry->upTo)
            entry->listener(record);
}
} // namespace Util::Log

void KZAssert(std::u16string_view expression, std::source_location place)
{
    Util::Log::Write(Util::Log::Failure, {u"Assert", place}, u"%s", expression);
}

namespace Util::Perf
{
void Record(std::u16string_view text, std::source_location place)
{
    Log::Write(Log::Detail, {u"Perf", place}, u"%s", text);
}

void Scope::Mark(std::u16string_view moment) const
{
    Record(Format(m_format, m_value).append(moment), m_place);
}
} // namespace Util::Perf

std::u16string Util::Misc::GetTypeName(const std::type_info& type)
{
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return Convert::WSFromUtf8(name ? name.get() : type.name());
}
