#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// The result of an operation: negative is a failure, everything else a success.
using HRESULT = int32_t;

constexpr bool SUCCEEDED(HRESULT result) { return result >= 0; }
constexpr bool FAILED(HRESULT result) { return result < 0; }

constexpr HRESULT S_OK = 0;
constexpr HRESULT S_FALSE = 1;
constexpr HRESULT E_NOTIMPL = HRESULT(0x80004001);
constexpr HRESULT E_NOINTERFACE = HRESULT(0x80004002);
constexpr HRESULT E_POINTER = HRESULT(0x80004003);
constexpr HRESULT E_FAIL = HRESULT(0x80004005);
constexpr HRESULT E_UNEXPECTED = HRESULT(0x8000FFFF);
constexpr HRESULT E_ACCESSDENIED = HRESULT(0x80070005);
constexpr HRESULT E_OUTOFMEMORY = HRESULT(0x8007000E);
constexpr HRESULT E_INVALIDARG = HRESULT(0x80070057);
constexpr HRESULT CLASS_E_NOAGGREGATION = HRESULT(0x80040110);
constexpr HRESULT CLASS_E_CLASSNOTAVAILABLE = HRESULT(0x80040111);

// Names an interface, a class, a service or an extension point.
struct GUID
{
    uint64_t high = 0;
    uint64_t low = 0;

    constexpr bool operator==(const GUID&) const = default;

    static constexpr std::optional<GUID> FromText(std::string_view text)
    {
        constexpr size_t length = sizeof("{00000000-0000-0000-0000-000000000000}") - 1;
        if (text.size() != length || text.front() != '{' || text.back() != '}')
            return std::nullopt;
        GUID id;
        int digits = 0;
        for (size_t i = 1; i + 1 < length; ++i)
        {
            const char c = text[i];
            if (i == 9 || i == 14 || i == 19 || i == 24)
            {
                if (c != '-')
                    return std::nullopt;
                continue;
            }
            const int value = c >= '0' && c <= '9'   ? c - '0'
                              : c >= 'A' && c <= 'F' ? c - 'A' + 10
                              : c >= 'a' && c <= 'f' ? c - 'a' + 10
                                                     : -1;
            if (value < 0)
                return std::nullopt;
            uint64_t& half = digits++ < 16 ? id.high : id.low;
            half = half << 4 | uint64_t(value);
        }
        return id;
    }
};

// "{1510771D-1157-43BD-8C8F-1B6543396B03}"_guid
consteval GUID operator""_guid(const char* text, size_t size) { return GUID::FromText({text, size}).value(); }

// The text in braces, in upper-case digits.
std::string ToText(const GUID& id);

template <>
struct std::hash<GUID>
{
    size_t operator()(const GUID& id) const noexcept
    {
        return size_t(id.high * 0x9E3779B97F4A7C15u ^ id.low);
    }
};
