#pragma once

#include "Platform/Gui/IQVWin.h"

#include "Platform/Core/Timer.h"

// A text at an element, which goes away by itself. Nobody has to keep it.
struct IQVTipWin : ComExtension<IQVTipWin, IQVWin>
{
    static constexpr GUID iid = "{22558A5E-1F6A-4FCF-916F-AF7F5CF6D745}"_guid;

    static constexpr uint32_t DefaultTime = 3000;

    IQVTipWin();

    // Below the element, or with its top left corner at a point of the screen.
    void ShowAt(IQVElement* element, std::u16string_view text, uint32_t milliseconds = DefaultTime);
    void ShowAt(POINT screen, IQVElement* owner, std::u16string_view text,
                uint32_t milliseconds = DefaultTime);

private:
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { Close(); }};
};

// A small picture over a window, which goes away after a few seconds or at the next click.
struct IQVBubbleWin : ComExtension<IQVBubbleWin, IQVWin>
{
    static constexpr GUID iid = "{03FDC9C5-AB3A-4D72-AE32-7A25F6FAD708}"_guid;

    IQVBubbleWin();

    void ShowAt(POINT screen, IQVElement* owner);

private:
    CKZTimerCallbackPtr m_timer{[this](uint32_t) { Close(); }};
};
