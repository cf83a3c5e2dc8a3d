#pragma once

#include "Platform/Com/Unknown.h"

// Gifts and the signed-in user's balance, a service.
struct IZRGift : IUnknown
{
    using Base = IUnknown;
    static constexpr GUID iid = "{BC76FD86-E454-40FC-8A5F-33232E5D331E}"_guid;

    // Asks the server how high the balance is.
    virtual void RequestBalance() = 0;
};
