#pragma once

#include "Host/HostSettings.h"
#include "Platform/Com/ComClass.h"
#include "VUdod/Include/ZR/Core/IZRAVMgr.h"
#include "VUdod/Include/ZR/Core/IZRCSChannel.h"
#include "VUdod/Include/ZR/Core/IZRConversationMgr.h"
#include "VUdod/Include/ZR/Core/IZRKeyMgr.h"

// Hands out what belongs to the signed-in client.
class HostCore final : public ComClass<IZRCore>
{
public:
    HostCore(const HostSettings& settings, IZRCSChannel* channel, IZRAVMgr* audio,
             IZRConversationMgr* conversations, IZRKeyMgr* keys);

    uint64_t GetSelfUid() override { return m_settings.uid; }
    uint64_t GetSelfUin() override { return m_settings.uin; }
    uint32_t GetFromId() override { return m_settings.fromId; }
    ZRPayAccount GetPayAccount() override { return m_settings.payAccount; }
    ZRImageCredentials GetImageCredentials() override { return m_settings.imageCredentials; }
    void OnKeyError10015() override;

    ComPtr<IZRCSChannel> GetCSChannel() override { return m_channel; }
    ComPtr<IZRAVMgr> GetAVMgr() override { return m_audio; }
    ComPtr<IZRConversationMgr> GetConversationMgr() override { return m_conversations; }
    ComPtr<IZRKeyMgr> GetKeyMgr() override { return m_keys; }
    XShell* GetXShell() override { return &m_exitLock; }

private:
    const HostSettings& m_settings;
    const ComPtr<IZRCSChannel> m_channel;
    const ComPtr<IZRAVMgr> m_audio;
    const ComPtr<IZRConversationMgr> m_conversations;
    const ComPtr<IZRKeyMgr> m_keys;
    XShell m_exitLock;
};
