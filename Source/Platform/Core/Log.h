#pragma once

#include "Platform/Core/Format.h"

#include <atomic>
#include <functional>
#include <source_location>
#include <typeinfo>

// A log record, as listeners get it.
struct tagLogObj
{
    uint32_t level;
    uint32_t line;
    uint32_t threadId;
    uint32_t tickCount; // milliseconds since the system started
    uint64_t time;      // seconds since 1970, UTC
    uint64_t counter;   // high-resolution, for levels of 4 and above
    std::string_view file;
    std::string method;      // "Class::Method"
    std::u16string_view tag; // names an area, or two joined by "|"
    std::u16string text;
};

namespace Util::Log
{
enum Level : uint32_t
{
    Failure = 2,
    Information = 3,
    Detail = 4
};

// The tag of a record; it also notes where the record is written.
struct Tag
{
    template <class Text>
    requires std::convertible_to<Text, std::u16string_view>
    Tag(const Text& name, std::source_location place = std::source_location::current())
        : name(name),
          place(place)
    {
    }

    std::u16string_view name;
    std::source_location place;
};

// A listener gets every record up to its level. Records that no listener wants are not even put together.
// Call the returned function to stop listening.
using Listener = std::function<void(const tagLogObj& record)>;
[[nodiscard]] std::function<void()> Listen(Listener listener, uint32_t upTo = Detail);
// The highest level that any listener wants; 0: there is none.
extern std::atomic<uint32_t> heardLevel;

void WriteV(uint32_t level, const Tag& tag, std::u16string_view format, std::span<const FormatValue> values);

//     Util::Log::Write(Util::Log::Failure, u"ZRShell", u"LockExit m_nCount=%d", m_nCount);
template <class... Values>
void Write(uint32_t level, const Tag& tag, std::u16string_view format, const Values&... values)
{
    if (level > heardLevel.load(std::memory_order_relaxed))
        return;
    const FormatValue list[] = {FormatValue(values)..., FormatValue(0)};
    WriteV(level, tag, format, std::span(list, sizeof...(Values)));
}
} // namespace Util::Log

// A broken invariant: it is logged, and the caller goes on with a neutral result.
void KZAssert(std::u16string_view expression, std::source_location place = std::source_location::current());

struct AssertFormat
{
    template <class Text>
    requires std::convertible_to<Text, std::u16string_view>
    AssertFormat(const Text& text, std::source_location place = std::source_location::current())
        : text(text),
          place(place)
    {
    }

    std::u16string_view text;
    std::source_location place;
};
template <class... Values>
void KZAssertFormat(const AssertFormat& format, const Values&... values)
{
    KZAssert(Format(format.text, values...), format.place);
}

namespace Util::Perf
{
// Performance records are log records of level 4: the name of an operation, then ".Begin" or ".End".
void Record(std::u16string_view text, std::source_location place = std::source_location::current());

// Marks the beginning and the end of an operation, named by a format text and its value. Both must outlive
// the scope, and are not read while nobody listens.
class Scope
{
public:
    Scope(const char16_t* format, const char* value,
          std::source_location place = std::source_location::current())
        : m_format(format),
          m_value(value),
          m_place(place)
    {
        if (Log::heardLevel >= Log::Detail)
            Mark(u".Begin");
    }
    ~Scope()
    {
        if (Log::heardLevel >= Log::Detail)
            Mark(u".End");
    }
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

private:
    void Mark(std::u16string_view moment) const;

    const char16_t* m_format;
    const char* m_value;
    std::source_location m_place;
};
} // namespace Util::Perf

namespace Util::Misc
{
std::u16string GetTypeName(const std::type_info& type);

// The run-time class of an object, for logs.
template <class T>
std::u16string GetTypeName(const T* object)
{
    return object ? GetTypeName(typeid(*object)) : u"null ptr";
}
template <class T>
std::u16string GetTypeName()
{
    return GetTypeName(typeid(T));
}
} // namespace Util::Misc
