#pragma once

#include "Platform/Core/Geometry.h"

#include <cstdint>
#include <memory>

struct Canvas;
using CanvasPtr = std::shared_ptr<Canvas>;

// The events that elements raise for their listeners. Events and messages are two separate sets of numbers.
namespace QVEvent
{
enum : uint32_t
{
    MenuItemClick = 102,      // on the item; the menu raises Click
    Closing = 256,            // "bCancelClose" = 1 keeps the window open
    PushedChange = 289,       // "bPushed"
    DropDownClick = 321,      // combo button
    MainClick = 322,          // combo button
    CheckedChange = 352,      // by the user
    SelectionChange = 384,    // drop-down list, by the user or by code
    EditFocus = 449,          // by the user
    EditKey = 451,            // "key"
    EditChange = 454,         // text
    EditEntered = 457,        // comes with EditFocus
    PopupHiding = 480,        // "bCancelHide" = 1 keeps the pop-up open
    PopupHidden = 481,        //
    RichEditNotify = 672,     // "dwNotify", "dwParam"
    ItemClick = 704,          // rich text; "nIndex"
    TabChange = 865,          // by the user; "pTabButton"
    PictureFileInsert = 1003, // rich edit; "arFiles"
    SliderMove = 1056,        // by the user
    Closed = 4098,            //
    Click = 4099,             // "name"; a menu adds "item"
    LeftClick = 4100,         //
    RightClick = 4101,        //
    Enter = 4103,             // the pointer comes onto a button or label
    Leave = 4104,             //
    PageLoaded = 66539,       // web page
    MovieCall = 67328         // flash; "request"
};
}

// Messages tell an element what happens to it. Those from MouseMove to KeyUp climb to the ancestors with the
// source unchanged.
namespace QVMsg
{
enum : uint32_t
{
    All = 0, // for listeners

    MouseMove = 101,
    MouseEnter = 102, // the pointer comes onto the element or its descendants; goes to the element alone
    MouseLeave = 103,
    Wheel = 104,
    LeftDown = 105, // an open pop-up also gets presses beside it, with itself as source
    LeftUp = 106,
    RightDown = 107,
    RightUp = 108,
    LeftClick = 109,
    RightClick = 110,
    Cursor = 111,   // a listener sets `cursor` and marks the message handled
    KeyTyped = 201, // once for each press, before an input takes the key
    KeyDown = 203,
    KeyUp = 204,

    HitTest = 803, // `result`
    Paint = 901,   // `paint`
    Moved = 904,   // window
    Sized = 1101   // place, size or visibility changed
};
}

enum class QVCursor
{
    Default,
    Arrow,
    Hand,
    Text,
    SizeVertical,
    SizeHorizontal,
    SizeFalling, // top left to bottom right
    SizeRising,
    Move
};

// What a listener to QVMsg::Paint draws on: a picture as large as the element, which already holds what lies
// under it. All in pixels.
struct QVPaint
{
    // The picture is made at the first call.
    virtual CanvasPtr GetCanvas() = 0;

    // Only this part of the canvas reaches the window.
    RECT dirty;

protected:
    ~QVPaint() = default;
};

struct QVNativeEvent;

struct QVMessage
{
    // As in Windows mouse messages.
    static constexpr uint32_t LeftButton = 1;
    static constexpr uint32_t RightButton = 2;
    static constexpr uint32_t Shift = 4;
    static constexpr uint32_t Ctrl = 8;

    enum HitResult
    {
        Outside,
        Inside,
        ByShape
    };

    uint32_t number;
    uint32_t flags = 0;
    POINT point;       // on the screen, in pixels
    int32_t delta = 0; // wheel: 120 for a notch
    uint32_t key = 0;  // Windows key code: Enter 13, Escape 27
    SIZE size;         // Sized
    QVPaint* paint = nullptr;
    QVCursor cursor = QVCursor::Default;
    HitResult result = ByShape;
    bool handled = false; // ends the message's way: neither ancestors nor the element itself act on it
    QVNativeEvent* native = nullptr; // for inputs
};
