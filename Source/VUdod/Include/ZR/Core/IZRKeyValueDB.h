#pragma once

#include "Platform/Com/Unknown.h"

#include <string>

// A group of stored values, which outlast the process.
struct IZRKeyValueDomain : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{5A2C9E10-7D4B-4B61-9C3E-0D7F1B8A6E52}"_guid;

    // True: the value is on the disk, whatever happens next.
    virtual bool SetInt(std::string_view name, int32_t value) = 0;
    virtual bool SetText(std::string_view name, std::u16string_view value) = 0;
    virtual int32_t GetInt(std::string_view name, int32_t missing = 0) = 0;
    virtual std::u16string GetText(std::string_view name) = 0;
};

struct IZRKeyValueDB : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{36E6FF01-0B47-460C-83F8-D7FE4628D3EE}"_guid;

    // Makes the domain when it is new. Null when nothing can be stored.
    virtual ComPtr<IZRKeyValueDomain> OpenDomain(std::u16string_view name) = 0;
};
