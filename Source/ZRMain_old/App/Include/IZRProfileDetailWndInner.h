#pragma once

#include "Platform/Gui/IQVWin.h"

// What the controls in the profile card, and the windows over it, need of the card.
struct IZRProfileDetailWndInner : ComExtension<IZRProfileDetailWndInner, IQVStandardWin>
{
    static constexpr GUID iid = "{89136070-79C4-4555-AC9E-80465E368670}"_guid;

    // Dims the card. The calls come in pairs, which may nest.
    virtual void ShowAdoreOverlay(bool show) = 0;
};
