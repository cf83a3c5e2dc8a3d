#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/Withdrawn.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatMessage.h"

// The box of the private chat, which has been withdrawn: it hides itself and its frame, and takes nothing.
class ZRPrivateMessageCtrl : public ComExtension<ZRPrivateMessageCtrl, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{99035B72-7BDA-4B66-8B9C-849BFC8104AF}"_guid;
    static constexpr GUID iid = "{FAD96121-804E-41FE-9610-2C281D56AB4B}"_guid;

    HRESULT Create(IQVElement* parent, IKZData* = nullptr) override
    {
        if (FAILED(LoadLayout(u"platformxtml:Chat.xml|PrivateMessageCtrl", parent)) ||
            !Find(u"message_text") || !Find(u"close_button"))
            return E_FAIL;
        SetHidden(true);
        if (parent)
            parent->SetHidden(true);
        return S_OK;
    }

    HRESULT AddMessage(IZRChatMessage*) { return RefusePrivateChat(); }
};
