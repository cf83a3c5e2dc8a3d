#pragma once

#include "VUdod/Base/Util/Json.h"

#include <vector>

// What an activity document asks for. Sizes and places are units of 1/96 inch.

// A window with a title and a page.
struct ZRActivityWindowInfo
{
    std::u16string id;
    std::u16string title;
    std::u16string url;
    int32_t width = 0;
    int32_t height = 0;
    bool modal = false;
    bool closeWhenSwitchToHall = false;
};

// A page in the right panel.
struct ZREmbedWindowInfo
{
    std::u16string id;
    std::u16string url;
    int32_t width = 0;
    int32_t height = 0;
    int32_t topMargin = 0;
    int32_t bottomMargin = 0;
    int32_t order = 0; // without effect: pages stand in the order in which they came
    bool initHide = false;
};

// One show of a see-through page or a movie over the room.
struct ZRActivityLayerInfo
{
    // How it meets the other shows of its id. Any other number does nothing.
    enum QueueType : int32_t
    {
        Replace = 0,   // ends the one that runs, and drops those that wait
        Interrupt = 1, // ends the one that runs
        Append = 2,
        OnlyAsFirst = 3, // dropped once the id has shown anything
        Remove = 4       // no show: the id is forgotten
    };

    std::u16string id;
    std::u16string url;
    int32_t status = 0; // without effect
    int32_t queueType = Replace;
    int32_t timeout = 0; // milliseconds; 0: none
    bool isFlash = false;
    int32_t zOrder = 0; // greater is nearer
    ZRLayoutInfo layout;
};

// The entries of one or more documents, in their order. A document is JSON:
//
//     {"v2": {"activityWindows": […], "embedWindows": […], "layers": […]}}
struct ZRActivityConfig
{
    // Appends the entries that are whole and meant for the host's version. False for what is no document.
    bool ParseJson(std::string_view text);

    std::vector<ZRActivityWindowInfo> activityWindows;
    std::vector<ZREmbedWindowInfo> embedWindows;
    std::vector<ZRActivityLayerInfo> layers;
};
