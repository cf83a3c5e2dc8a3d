#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

// Opens the profile card of any user.
struct IZRProfilePlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{60EA4569-9557-45A3-BA47-935D9F41E9C0}"_guid;

    virtual void ShowProfileCard(uint64_t uid, bool edit) = 0;
};
