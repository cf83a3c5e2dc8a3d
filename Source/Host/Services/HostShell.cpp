#include "Host/Services/HostShell.h"

#include "Platform/Core/PlatformCore.h"

namespace
{
template <class... Values>
void Record(std::u16string_view format, const Values&... values)
{
    Util::Log::Write(Util::Log::Information, u"HostShell", format, values...);
}
} // namespace

void HostShell::OnRoomInfo(std::u16string_view roomName, uint32_t userCount, uint32_t showNo)
{
    Record(u"OnRoomInfo %s, %u, %u", roomName, userCount, showNo);
}
void HostShell::OnSelfKickedOut() { Record(u"OnSelfKickedOut"); }
void HostShell::OnSessionResult(uint32_t kind, uint32_t code)
{
    Record(u"OnSessionResult %u, %u", kind, code);
}
void HostShell::OnRoomEntered(std::u16string_view roomName, uint32_t showNo)
{
    Record(u"OnRoomEntered %s, %u", roomName, showNo);
}
void HostShell::OnSessionStopped() { Record(u"OnSessionStopped"); }
void HostShell::OpenRoom(uint32_t roomId, int32_t channelId, int32_t fromId)
{
    Record(u"OpenRoom %u, %d, %d", roomId, channelId, fromId);
}

void HostShell::RecvMessage(std::u16string_view text) { Record(u"RecvMessage %s", text); }
void HostShell::PostQuitEvent(bool flag) { Record(u"PostQuitEvent %s", flag ? u"true" : u"false"); }
int32_t HostShell::CanExit()
{
    const auto core = Util::Core::GetService<IZRCore>();
    return !core || core->GetXShell()->m_nCount <= 0;
}
