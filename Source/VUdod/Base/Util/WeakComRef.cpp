#include "VUdod/Base/Util/WeakComRef.h"

#include "Platform/Core/Log.h"

void WeakComRef::SetRef(IUnknown* object)
{
    if (m_comObj)
        KZAssertFormat(u"WeakComRef::SetRef m_comObj=%p", static_cast<const void*>(m_comObj));
    m_comObj = object;
}
