#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"

// A line of texts and links over an element, which the user can close.
class ZRFloatingTipCtrl : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{EC615DD1-71C2-4E86-A62D-A54FFED4CDA5}"_guid;

    // Raised when a link is clicked, before the tip closes.
    static constexpr uint32_t LinkClicked = 1;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // The kind is "text" or "link".
    void AddItem(std::u16string_view kind, std::u16string_view text);
};
