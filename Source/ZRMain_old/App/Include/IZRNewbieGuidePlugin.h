#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

// The pictures that explain the room to a newcomer.
struct IZRNewbieGuidePlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{2883DF7D-2991-488B-B5C3-6B817451AC1A}"_guid;

    virtual void ShowGuide() = 0;
    virtual bool IsGuideVisible() = 0;
};
