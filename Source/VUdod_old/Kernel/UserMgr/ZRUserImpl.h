#pragma once

#include "Platform/Core/MessageLoop.h"
#include "Platform/Core/Text.h"
#include "Platform/Core/Timer.h"
#include "VUdod/Base/Util/News.h"
#include "VUdod/Base/Util/Patience.h"
#include "VUdod_old/Kernel/UserMgr/IZRUserInner.h"
#include "VUdod_old/Protocol/types.pb.h"

#include <array>

// What all users have in common: the profile as it came from the server, how it stays fresh, and what others
// keep with the user.
class ZRUserImpl : public ComClass<IZRUser, IZRUserInner>
{
public:
    uint64_t GetUid() override { return m_profile.uid(); }
    uint64_t GetShortId() override { return m_profile.short_id(); }

    std::u16string GetNick() override { return Wide(Brief().name()); }
    uint32_t GetGender() override { return Brief().gender(); }
    void SetGender(uint32_t gender) override;
    uint32_t GetUserType() override { return Brief().user_type(); }
    uint32_t GetLoveAmount() override { return Numbers(ZRUserLevel::Full).love_amount(); }
    uint32_t GetPopularity() override { return Numbers(ZRUserLevel::Brief).popularity(); }
    uint32_t GetGiftAmount() override { return Numbers(ZRUserLevel::Brief).gift_amount(); }
    std::u16string GetHeadUrl() override { return Wide(Brief().avatar()); }
    std::u16string GetDeclarationHeIs() override { return Wide(Full().user_tag()); }
    std::u16string GetDeclarationWant() override { return Wide(Full().trend()); }
    std::u16string GetDeclarationTogether() override { return Wide(Full().dosomething()); }
    uint32_t GetBirthYear() override { return Brief().birthday_year(); }
    uint32_t GetBirthMonth() override { return Brief().birthday_month(); }
    uint32_t GetBirthDay() override { return Brief().birthday_day(); }
    uint32_t GetAge() override;
    std::u16string GetAddrCountry() override { return Wide(Full().country()); }
    std::u16string GetAddrProvince() override { return Wide(Full().province()); }
    std::u16string GetAddrCity() override { return Wide(Full().city()); }
    uint32_t GetHeight() override { return Full().height(); }
    uint32_t GetWeight() override { return Full().weight(); }
    uint32_t GetBloodType() override { return Full().blood_type(); }
    std::u16string GetHometownCountry() override { return Wide(Brief().birth_country()); }
    std::u16string GetHometownProvince() override { return Wide(Brief().birth_province()); }
    std::u16string GetHometownCity() override { return Wide(Brief().birth_city()); }
    std::vector<std::u16string> GetPhotoList() override;
    bool IsProfileComplete() override;

    std::u16string GetProp25() override { return Wide(Full().value_25()); }
    std::u16string GetProp26() override { return Wide(Full().value_26()); }
    uint64_t GetProp28() override { return m_profile.mavu_uid(); }
    uint32_t GetProp36() override { return m_profile.value_36(); }
    void SetProp36(uint32_t value) override { m_profile.set_value_36(value); }
    uint32_t GetProp37() override { return m_profile.value_37(); }
    void SetProp37(uint32_t value) override { m_profile.set_value_37(value); }

    ZRPeeragesInfo GetPeeragesInfo() override { return m_peerage; }
    void SetPeeragesInfo(const ZRPeeragesInfo& peerage) override { m_peerage = peerage; }
    std::vector<ComPtr<IZRUserBadgeInfo>> GetBadgeList(ZRPropertyType type) override;
    WingInfo GetVipWing() override { return m_vipWing; }
    void SetVipWing(const WingInfo& wing, uint32_t seconds) override { SetWing(VipWing, wing, seconds); }
    WingInfo GetHostWing() override { return m_hostWing; }
    void SetHostWing(const WingInfo& wing, uint32_t seconds) override { SetWing(HostWing, wing, seconds); }

    bool IsLiked() override { return Brief().is_liked(); }

    uint32_t GetSwfId() override { return m_swfId; }
    void SetSwfId(uint32_t id) override { m_swfId = id; }
    uint32_t GetWaitingFlag() override { return m_waitingFlag; }
    void SetWaitingFlag(uint32_t flag) override { m_waitingFlag = flag; }
    ZRUserExtraInfo GetExtraInfo() override { return m_extraInfo; }
    void SetExtraInfo(const ZRUserExtraInfo& info) override { m_extraInfo = info; }

    uint32_t GetSeq(ZRUserLevel level) override;
    uint32_t GetDataSeq() override { return m_dataSeq; }
    void ForceUpdate(ZRUserLevel level) override;

    void SetUid(uint64_t uid) override { m_profile.set_uid(uid); }
    void PutData(const mavu::love::UserInfo& record) override;
    void OnUpdateSent(ZRUserLevel level) override;
    void OnUpdateReply(const mavu::love::UserInfo& answer, ZRUserLevel level, const ZRReply& reply) override;
    void OnUpdateFailed(ZRUserLevel level) override;
    void OnPushesMissed() override { Doubt(Age::OldNumbers); }
    void OnNewVisit() override { Doubt(Age::Old); }
    void SetBadgeList(ZRPropertyType type, std::vector<ComPtr<IZRUserBadgeInfo>> badges) override;
    void RemoveBadge(IZRUserBadgeInfo* badge) override;
    void OnBadgesKnown() override;

protected:
    virtual void FireUserInfoChanged() = 0;

    // Whether a newer record has come already. Records without a number always count as new.
    bool IsOvertaken(const mavu::love::UserInfo& record) const
    {
        return record.seq() && record.seq() < m_newestSeq;
    }
    // Asks for the whole profile again, when what the server gave no longer holds.
    void FetchAnew();
    static std::u16string Wide(std::string_view utf8) { return Util::Convert::WSFromUtf8(utf8); }

    mavu::love::UserInfo m_profile;
    bool m_isWhole = false; // the profile has come once, on every level
    ZRNews m_news;

private:
    // What the server gave last when asked for a level.
    struct Fetched
    {
        uint32_t seq;
        uint64_t time;
    };

    enum class Age
    {
        Fresh,
        OldNumbers, // pushes may be lost that tell how gifts and likes have changed the numbers
        Old
    };

    // The profile, for reading something of a level.
    const mavu::love::UserInfo& Brief() { return Read(ZRUserLevel::Brief, Age::Old); }
    const mavu::love::UserInfo& Full() { return Read(ZRUserLevel::Full, Age::Old); }
    const mavu::love::UserInfo& Numbers(ZRUserLevel level)
    {
        m_areNumbersRead = true;
        return Read(level, Age::OldNumbers);
    }
    // Also asks for the profile if it is too old.
    const mavu::love::UserInfo& Read(ZRUserLevel level, Age tooOld);
    void Doubt(Age age);
    std::optional<Fetched>& FetchedAt(ZRUserLevel level) { return m_fetched[uint32_t(level) - 1]; }
    void Want(ZRUserLevel level, int64_t delay);
    void StartUpdate();

    // The timers that take the wings off.
    enum WingTimer : uint32_t
    {
        HostWing = 1,
        VipWing = 2
    };
    void SetWing(uint32_t timer, const WingInfo& wing, uint32_t seconds);

    std::array<std::optional<Fetched>, 2> m_fetched;
    Age m_age = Age::Fresh; // Read also makes the profile old after some time
    bool m_areNumbersRead = false;
    std::optional<ZRUserLevel> m_wanted; // the level of the next request, which waits for its time
    ZRPatience m_patience;
    uint32_t m_dataSeq = 0;
    uint32_t m_newestSeq = 0; // of everything that was taken over

    ZRPeeragesInfo m_peerage;
    std::array<std::vector<ComPtr<IZRUserBadgeInfo>>, 2> m_badges; // by type
    WingInfo m_vipWing;
    WingInfo m_hostWing;
    uint32_t m_swfId = 0;
    uint32_t m_waitingFlag = 0;
    ZRUserExtraInfo m_extraInfo;

    CKZTimerCallbackPtr m_wingTimers{[this](uint32_t timer) { SetWing(timer, {}, 0); }};
    AsyncTask::ScopedRunnableMethodFactory<ZRUserImpl> m_tasks{this};
};
