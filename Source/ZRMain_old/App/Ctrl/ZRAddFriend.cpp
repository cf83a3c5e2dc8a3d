#include "ZRMain_old/App/Ctrl/ZRAddFriend.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Windows/Shell.h"
#include "VUdod/Base/Util/Core.h"

ZRAddFriend::ZRAddFriend()
{
    m_uins->OnUinReadyNotify = [this](uint64_t uid, uint32_t uin) { OnUin(uid, uin); };
}

ZRAddFriend::~ZRAddFriend()
{
    if (const auto uins = Util::Core::GetService<IZRUinGetter>())
        uins->CancelGetUin(m_uins);
}

void ZRAddFriend::AddFriend(uint64_t uid)
{
    const auto uins = Util::Core::GetService<IZRUinGetter>();
    if (!uins)
        return;
    const uint64_t self = ZRUtil::Core::GetSelfUid();
    if (!m_selfUin && !uins->IsWaiting(self, m_uins))
    {
        // The last lookup of the own uin has failed. Users who were to be added then are dropped.
        uins->CancelGetUin(m_uins);
        m_waiting.clear();
        m_selfUin = uins->GetUin(self, m_uins);
    }
    OnUin(uid, uins->GetUin(uid, m_uins));
}

void ZRAddFriend::OnUin(uint64_t uid, uint32_t uin)
{
    if (uin == 0)
        return;
    if (ZRUtil::Core::IsSelf(uid))
        m_selfUin = uin;
    else
        m_waiting.push_back(uin);
    if (m_selfUin)
        for (const uint32_t waiting : std::exchange(m_waiting, {}))
            AddContact(waiting);
}

void ZRAddFriend::AddContact(uint32_t uin)
{
    const std::u16string link =
        Format(u"corvane://AddContact/?subcmd=all&PUin=%lu&uin=%lu&fromid=1&fromsubid=0", m_selfUin, uin);
    Util::Log::Write(Util::Log::Information, u"ZRAddFriend", u"%s", link);
    ShellExecuteW(link);
}
