#pragma once

#include "Platform/Core/Format.h"
#include "Platform/Gui/IQVLabel.h"
#include "VUdod/Base/Ctrls/ControlBase.h"

// The banner with which the chat announces a peer: a name over the picture of the level.
class ZRPeeragesChatCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{F8D7641E-3FDA-4CF8-9A9F-D0A04D57E789}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        return LoadLayout(u"platformxtml_old:Profile.xml|PeeragesChatCtrl", parent);
    }

    HRESULT SetPeerage(std::u16string_view name, int32_t level)
    {
        const auto label = Find<IQVLabel>(u"Name");
        if (!label)
            return E_FAIL;
        label->SetText(name);
        SetBackground(Format(u"platformres:Peerages\\Chat\\%d.png", level));
        return S_OK;
    }
};
