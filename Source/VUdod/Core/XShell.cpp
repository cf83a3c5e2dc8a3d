#include "Platform/Core/Log.h"
#include "VUdod/Include/ZR/Core/IZRCore.h"

void XShell::LockExit()
{
    ++m_nCount;
    Util::Log::Write(Util::Log::Failure, u"ZRShell", u"LockExit m_nCount=%d", m_nCount);
}

void XShell::UnlockExit()
{
    --m_nCount;
    Util::Log::Write(Util::Log::Failure, u"ZRShell", u"UnlockExit m_nCount=%d", m_nCount);
}
