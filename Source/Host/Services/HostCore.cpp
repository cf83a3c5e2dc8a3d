#include "Host/Services/HostCore.h"

#include "Platform/Core/Log.h"

HostCore::HostCore(const HostSettings& settings, IZRCSChannel* channel, IZRAVMgr* audio,
                   IZRConversationMgr* conversations, IZRKeyMgr* keys)
    : m_settings(settings),
      m_channel(channel),
      m_audio(audio),
      m_conversations(conversations),
      m_keys(keys)
{
}

void HostCore::OnKeyError10015()
{
    Util::Log::Write(Util::Log::Failure, u"HostCore", u"The sign-in key is no longer good");
}
