#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

struct FlickAppUserInfo;

// Leads people to the live-streaming app.
struct IZRMigrateToFlickPlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{5E4BE51E-5379-4073-A0F0-5DE3960BB02F}"_guid;

    // The page that tells how to follow the user into the live-streaming app.
    virtual void ShowFirstPhaseGuidePage(const FlickAppUserInfo& user) = 0;
};
