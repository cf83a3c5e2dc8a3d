#pragma once

#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// Shows the rules: how adore values grow, and when two users become friends.
class ZRAdoreInfoWnd : public ControlBase<IQVPopupWin>
{
public:
    static constexpr GUID clsid = "{06BA6BB0-09E3-4A03-B7D2-5F5C24B02D5C}"_guid;

    HRESULT Build()
    {
        if (FAILED(LoadLayout(u"platformxtml:Adore\\Adore.xml|AdoreInfoWnd", nullptr)))
            return E_FAIL;
        On(Find(u"confirmBtn"), QVEvent::Click, [this] { Close(); });
        return S_OK;
    }
};
