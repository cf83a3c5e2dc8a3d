#pragma once

#include "VUdod/Base/Util/News.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRVisitorMgr.h"

#include <string>

namespace mavu::love
{
class MemberInfo;
}

class ZRVisitor : public ComClass<IZRVisitor>
{
public:
    static constexpr GUID clsid = "{EEB0A6A1-AD98-4985-AB1D-57C0C55C0A35}"_guid;

    // Badges, peerage and member flag stay when the record has none. True when it has a peerage.
    bool Update(const mavu::love::MemberInfo& record);
    void SetRoleFlags(uint32_t flags) { m_roleFlags = flags; }
    void SetIllegal(uint32_t illegal) { m_illegal = illegal; }

    uint64_t GetUid() override { return m_uid; }
    std::u16string GetNick() override;
    uint32_t GetGender() override { return m_gender; }
    std::u16string GetHeadUrl() override;
    uint32_t GetRoleFlags() override { return m_roleFlags; }
    uint32_t GetWeekWealthRank() override { return m_weekWealthRank; }
    std::vector<ComPtr<IZRBadgeSimpleInfo>> GetBadges() override;
    ZRPeeragesInfo GetPeeragesInfo() override { return m_peerage; }
    uint32_t GetMemberFlag() override { return m_memberFlag; }
    uint32_t GetIllegal() override { return m_illegal; }

    const std::string& Nick() const { return m_nick; }
    const ZRPeeragesInfo& Peerage() const { return m_peerage; }

    ZRNews news;

private:
    uint64_t m_uid = 0;
    std::string m_nick; // texts are kept as they come, and converted for whoever reads them
    std::string m_headUrl;
    uint32_t m_gender = 2;
    uint32_t m_roleFlags = 0;
    uint32_t m_weekWealthRank = 0;
    uint32_t m_memberFlag = 0;
    uint32_t m_illegal = 0;
    std::vector<ComPtr<IZRBadgeSimpleInfo>> m_badges;
    ZRPeeragesInfo m_peerage;
};
