#pragma once

#include "ZRMain_old/App/Include/IZRPlugin.h"

// The truth game of the room.
struct IZRTruthActGamePlugin : IZRPlugin
{
    using Base = IZRPlugin;
    static constexpr GUID iid = "{284DAE94-BBFA-4F3F-9D9B-44D09ED793F5}"_guid;

    // Opens the window of the questions for the game's current answerer, unless it is open.
    virtual void ShowQuestions() = 0;
};
