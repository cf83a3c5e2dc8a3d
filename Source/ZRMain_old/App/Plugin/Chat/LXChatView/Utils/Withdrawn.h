#pragma once

#include "Platform/Core/Log.h"

// The private chat has been withdrawn. Functions of it that still exist return this.
inline HRESULT RefusePrivateChat()
{
    KZAssert(u"老交友私聊功能已撤下，不应调用到这里！");
    return E_FAIL;
}
