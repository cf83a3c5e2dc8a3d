#pragma once

#include "Platform/Com/ComClass.h"

#include <string>

// Somebody whom a message mentions.
class ZRAtPeerInfo : public ComSelf<ZRAtPeerInfo>
{
public:
    static constexpr GUID clsid = "{2BBB7FBC-297F-4486-AFB5-D033FDE8AB56}"_guid;
    static constexpr GUID iid = "{F402812A-181E-45B0-B5B4-7002E1D61108}"_guid;

    void SetUid(uint64_t uid) { m_uid = uid; }
    uint64_t GetUid() const { return m_uid; }
    void SetNick(std::u16string_view nick) { m_nick = nick; }
    const std::u16string& GetNick() const { return m_nick; }

private:
    uint64_t m_uid = 0;
    std::u16string m_nick;
};
using IZRAtPeerInfo = ZRAtPeerInfo;
