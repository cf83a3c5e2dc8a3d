#pragma once

#include "Platform/Core/Data.h"

struct IQVElement;
struct IQVStandardWin;
struct IQVWin;

// What ended a message box.
namespace MessageBoxResult
{
inline constexpr int32_t None = 0;
inline constexpr int32_t FirstButton = 1; // paid actions hang on it
inline constexpr int32_t SecondButton = 2;
inline constexpr int32_t CloseButton = 3;
inline constexpr int32_t Link = 4;
} // namespace MessageBoxResult

// Answered by the window of a message box.
struct IZRMessageBox : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{53E46B4B-B214-49F7-A28D-EE6E06943171}"_guid;

    virtual void ShowNoShowAgain(bool show) = 0;
    virtual bool GetNoShowAgain() = 0;
    virtual int32_t GetResult() = 0;
};

struct IMessagaeBoxBuilder : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{D24EB946-DB2A-4968-B4E5-C5BFAE4DA889}"_guid;

    virtual ComPtr<IQVStandardWin> Build() = 0;
};

struct ISimpleMessagaeBoxBuilder : IMessagaeBoxBuilder
{
    using Base = IMessagaeBoxBuilder;
    static constexpr GUID iid = "{977BB1B1-1767-4BA0-96A3-638CDD079945}"_guid;

    virtual void SetTitle(std::u16string_view title) = 0;
    virtual void SetText(std::u16string_view text) = 0;
    virtual HRESULT AddLink(std::u16string_view kind, IKZData* item) = 0;
    virtual void SetContentElement(IQVElement* element) = 0;
    virtual void SetSize(int32_t width, int32_t height) = 0;
    // An empty second text gives one button.
    virtual void SetButtonText(std::u16string_view first, std::u16string_view second) = 0;
    // 0 hides the close button.
    virtual void SetStyle(int32_t style) = 0;
};

struct IZRMessageBoxService : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{5047DA5F-F849-4D74-A9D7-DAF664CB7FF0}"_guid;

    // Shows the box over the parent, which may be null, and returns when it has ended; meanwhile the loop
    // goes on. Only the first button gives 1. With `noShowAgain` the box offers that choice.
    virtual int32_t Show(IQVWin* parent, IMessagaeBoxBuilder* builder, bool* noShowAgain = nullptr) = 0;
};
