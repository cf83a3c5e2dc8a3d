#pragma once

#include "Platform/Gui/IQVWin.h"

// The profile card, as what lies in it and what opens over it sees it.
struct IZRProfileDetailWndInner : ComExtension<IZRProfileDetailWndInner, IQVStandardWin>
{
    static constexpr GUID iid = "{89136070-79C4-4555-AC9E-80465E368670}"_guid;

    // Dims the card. The calls come in pairs, which may nest.
    virtual void ShowAdoreOverlay(bool show) = 0;
};
