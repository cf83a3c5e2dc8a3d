#include "Host/Services/HostKeys.h"

#include "VUdod_old/Protocol/Commands.h"

void HostKeys::Answer()
{
    const uint32_t error = m_settings.sessionKey.empty() ? ErrorCode::SignInExpired : ErrorCode::Success;
    Fire(&IZRKeyMgrEvt::OnSKeyCallback, m_settings.uin, std::u16string_view(m_settings.sessionKey), error);
}
