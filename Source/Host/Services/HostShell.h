#pragma once

#include "Host/HostSettings.h"
#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRShellService.h"

// Logs what the module says and asks, under the tag "HostShell". A host program with a window extends it and
// does something about it.
class HostShell : public ComClass<IZRShellService, IZRShell>
{
public:
    explicit HostShell(const HostSettings& settings) : m_settings(settings) {}

    void OnRoomInfo(std::u16string_view roomName, uint32_t userCount, uint32_t showNo) override;
    void OnSelfKickedOut() override;
    void OnSessionResult(uint32_t kind, uint32_t code) override;
    void OnRoomEntered(std::u16string_view roomName, uint32_t showNo) override;
    void OnSessionStopped() override;
    void OpenRoom(uint32_t roomId, int32_t channelId, int32_t fromId) override;
    int32_t GetLinkMode() override { return m_settings.linkMode; }

    void RecvMessage(std::u16string_view text) override;
    void PostQuitEvent(bool flag) override;
    // Not 0 while the exit lock is free.
    int32_t CanExit() override;

private:
    const HostSettings& m_settings;
};
