#pragma once

#include "Platform/Com/Unknown.h"

#include <string>

// A message of a conversation and its elements. Each is made by the platform core under its own id.
struct IZRMessageElement : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{0C7F5B3A-84D2-4E96-B1A7-F3D90E6C2B58}"_guid;

    enum Type : int32_t
    {
        Text = 0,
        Face = 6,
        Custom = 100
    };
    virtual int32_t GetType() = 0;
};

struct IZRTextElement : IZRMessageElement
{
    using Base = IZRMessageElement;
    static constexpr GUID iid = "{563FB4B6-B6E6-44B4-9704-893587584686}"_guid;

    virtual void SetText(std::u16string_view text) = 0;
    virtual std::u16string GetText() = 0;
};

struct IZRFaceElement : IZRMessageElement
{
    using Base = IZRMessageElement;
    static constexpr GUID iid = "{2F56716C-CC31-4345-8AB4-7D23DBC2287D}"_guid;

    virtual void SetFaceIndex(int32_t index) = 0;
    virtual int32_t GetFaceIndex() = 0;
};

struct IZRCustomElement : IZRMessageElement
{
    using Base = IZRMessageElement;
    static constexpr GUID iid = "{FC85CC09-DF78-4A33-8693-2FBEB71B6779}"_guid;

    virtual void SetTag(std::string_view tag) = 0;
    virtual std::string GetTag() = 0;
    virtual void SetData(std::string_view data) = 0;
    virtual std::string GetData() = 0;
};

struct IZRMessage : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{17349AA8-463B-4158-8ECB-16C72FE4031C}"_guid;

    virtual void AddElement(IZRMessageElement* element) = 0;
    virtual uint32_t GetElementCount() = 0;
    virtual ComPtr<IZRMessageElement> GetElement(uint32_t index) = 0;
    // The uid in decimal.
    virtual void SetSender(std::string_view sender) = 0;
    virtual std::string GetSender() = 0;
    // Messages of kind 1 are not shown.
    virtual int32_t GetKind() = 0;
};
