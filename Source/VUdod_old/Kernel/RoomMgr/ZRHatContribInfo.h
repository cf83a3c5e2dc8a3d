#pragma once

#include "Platform/Core/Text.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRSeat.h"
#include "VUdod_old/Protocol/types.pb.h"

class ZRHatContribInfo : public ComClass<IZRHatContribInfo>
{
public:
    static constexpr GUID clsid = "{3042D2FD-9307-4F65-87FA-77F7E5849AE2}"_guid;

    ZRHatContribInfo() = default;
    explicit ZRHatContribInfo(const mavu::love::ContributionInfo& info) : m_info(info) {}

    uint64_t GetUid() override { return m_info.uid(); }
    uint64_t GetContribution() override { return m_info.contribution(); }
    std::u16string GetName() override { return Util::Convert::WSFromUtf8(m_info.name()); }
    uint32_t GetGender() override { return m_info.gender(); }

private:
    mavu::love::ContributionInfo m_info;
};
