#pragma once

#include "Platform/Core/Log.h"

// The answer of all that is left of the private chat.
inline HRESULT RefusePrivateChat()
{
    KZAssert(u"老交友私聊功能已撤下，不应调用到这里！");
    return E_FAIL;
}
