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

// A see-through page, or a movie, that is shown once over the room.
struct ZRActivityLayerInfo
{
    // What a new show does to others with the same id. Entries with any other number are ignored.
    enum QueueType : int32_t
    {
        Replace = 0,   // ends the running show, and drops the waiting ones
        Interrupt = 1, // ends the running show
        Append = 2,
        OnlyAsFirst = 3, // ignored if the id has shown anything before
        Remove = 4       // shows nothing, and removes the id's layer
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
    // Appends all entries that are complete and for the host's version. False if the text is no document.
    bool ParseJson(std::string_view text);

    std::vector<ZRActivityWindowInfo> activityWindows;
    std::vector<ZREmbedWindowInfo> embedWindows;
    std::vector<ZRActivityLayerInfo> layers;
};
