#include "VUdod_old/Kernel/UserMgr/ZRUserImpl.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/PlatformCore.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRBadgeInfo.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUserMgr.h"
#include "VUdod_old/Kernel/UserMgr/ProfileFields.h"

using mavu::love::UserInfo;

namespace
{
constexpr uint64_t freshFor = 600'000; // milliseconds
// All getters that are called within this time share one request.
constexpr int64_t updateDelay = 10;
} // namespace

void ZRUserImpl::SetGender(uint32_t gender)
{
    if (mavu::love::GENDER_IsValid(int(gender)))
        m_profile.set_gender(mavu::love::GENDER(gender));
}

uint32_t ZRUserImpl::GetAge()
{
    const UserInfo& profile = Brief();
    if (!profile.birthday_year())
        return 0;
    const Clock::Date today = Clock::Today();
    int64_t age = int64_t(today.year) - profile.birthday_year();
    if (std::pair(uint32_t(today.month), uint32_t(today.day)) <
        std::pair(profile.birthday_month(), profile.birthday_day()))
        --age;
    return uint32_t(std::max<int64_t>(age, 0));
}

std::vector<std::u16string> ZRUserImpl::GetPhotoList()
{
    std::vector<std::u16string> keys;
    for (const std::string& key : Full().photos())
        keys.push_back(Wide(key));
    return keys;
}

bool ZRUserImpl::IsProfileComplete()
{
    const UserInfo& profile = m_profile;
    return !profile.avatar().empty() && !profile.user_tag().empty() && !profile.trend().empty() &&
           !profile.dosomething().empty() && !profile.birth_country().empty() && profile.birthday_year() &&
           profile.birthday_month() && profile.birthday_day() && profile.height() && profile.weight();
}

uint32_t ZRUserImpl::GetSeq(ZRUserLevel level)
{
    const auto& fetched = FetchedAt(level);
    return fetched ? fetched->seq : 0;
}

const UserInfo& ZRUserImpl::Read(ZRUserLevel level, Age tooOld)
{
    const auto& fetched = FetchedAt(level);
    if (!fetched || m_age >= tooOld || Clock::Now64() - fetched->time > freshFor)
    {
        if (m_wanted)
            m_wanted = std::max(level, *m_wanted);
        else
            Want(level, updateDelay);
    }
    return m_profile;
}

void ZRUserImpl::ForceUpdate(ZRUserLevel level) { Want(level, updateDelay); }

void ZRUserImpl::Want(ZRUserLevel level, int64_t delay)
{
    m_tasks.RevokeAll();
    m_wanted = std::max(level, m_wanted.value_or(level));
    m_tasks.Post(delay, &ZRUserImpl::StartUpdate);
}

void ZRUserImpl::StartUpdate()
{
    const ZRUserLevel level = *std::exchange(m_wanted, std::nullopt);
    if (const auto users = Util::Core::GetService<IZRUserMgr>())
        users->RequestUpdate(GetUid(), level);
}

// The request that goes out now also brings what getters have asked for and StartUpdate was still to fetch.
void ZRUserImpl::OnUpdateSent(ZRUserLevel level)
{
    if (m_wanted > level)
        return;
    m_tasks.RevokeAll();
    m_wanted.reset();
}

// Getters wait for the next try, too. Otherwise a server that does not answer, or lags, would be asked
// without end.
void ZRUserImpl::OnUpdateFailed(ZRUserLevel level) { Want(level, m_patience.Wait()); }

// Fires OnUserInfoChanged, so that whoever shows the user reads the profile again; the getters of what is old
// then ask the server. Most people are shown without their numbers, and need no request after a gap.
void ZRUserImpl::Doubt(Age age)
{
    m_age = std::max(m_age, age);
    m_patience.Reset();
    if (m_wanted)
        ForceUpdate(*m_wanted);
    if (age == Age::Old || m_areNumbersRead)
        FireUserInfoChanged();
}

void ZRUserImpl::FetchAnew()
{
    // An answer that is on its way must not count: it may only say that nothing has changed.
    m_news.Renew();
    m_fetched = {};
    ForceUpdate(ZRUserLevel::Full);
}

void ZRUserImpl::OnUpdateReply(const UserInfo& answer, ZRUserLevel level, const ZRReply& reply)
{
    Util::Log::Write(Util::Log::Information, u"User", u"OnUpdateReply, mask = %u, userId:%llu", level,
                     GetUid());
    if (answer.has_short_id())
        m_profile.set_short_id(answer.short_id());
    if (IsOvertaken(answer) || !m_news.Accept(reply))
    {
        OnUpdateFailed(level);
        if (ProfileFields::TakeMissing(m_profile, answer))
            FireUserInfoChanged();
        return;
    }
    m_patience.Reset();
    m_age = Age::Fresh;
    m_isWhole |= level == ZRUserLevel::Full;

    // Popularity and gift amount change without a new version of the profile.
    if (answer.has_popularity())
        m_profile.set_popularity(answer.popularity());
    if (answer.has_gift_amount())
        m_profile.set_gift_amount(answer.gift_amount());

    const auto& held = FetchedAt(level);
    if (!held || held->seq != answer.seq())
    {
        ProfileFields::TakeAnswer(m_profile, answer, level);
        if (level == ZRUserLevel::Full)
            m_peerage.LoadFrom(answer.user_privilege());
    }
    m_newestSeq = std::max(m_newestSeq, answer.seq());
    const Fetched fetched{answer.seq(), Clock::Now64()};
    FetchedAt(level) = FetchedAt(ZRUserLevel::Brief) = fetched;
    FireUserInfoChanged();
}

void ZRUserImpl::PutData(const UserInfo& record)
{
    if (IsOvertaken(record))
        return;
    m_newestSeq = std::max(m_newestSeq, record.seq());
    const bool isWhole = ProfileFields::TakePresent(m_profile, record);
    if (m_peerage.LoadFrom(record.user_privilege()) && isWhole)
        m_dataSeq = record.seq();
    FireUserInfoChanged();
}

std::vector<ComPtr<IZRUserBadgeInfo>> ZRUserImpl::GetBadgeList(ZRPropertyType type)
{
    return m_badges[uint32_t(type)];
}

void ZRUserImpl::SetBadgeList(ZRPropertyType type, std::vector<ComPtr<IZRUserBadgeInfo>> badges)
{
    m_badges[uint32_t(type)] = std::move(badges);
    FireUserInfoChanged();
}

void ZRUserImpl::RemoveBadge(IZRUserBadgeInfo* badge)
{
    size_t removed = 0;
    for (auto& badges : m_badges)
        removed += std::erase(badges, badge);
    if (removed)
        FireUserInfoChanged();
}

void ZRUserImpl::OnBadgesKnown()
{
    if (std::ranges::any_of(m_badges, [](const auto& badges) { return !badges.empty(); }))
        FireUserInfoChanged();
}

void ZRUserImpl::SetWing(uint32_t timer, const WingInfo& wing, uint32_t seconds)
{
    WingInfo& worn = timer == HostWing ? m_hostWing : m_vipWing;
    const bool isOn = seconds && !wing.flashUrl.empty();
    if (!isOn && worn.flashUrl.empty())
        return;
    worn = isOn ? wing : WingInfo();
    if (isOn)
        m_wingTimers.SetTimeout(uint64_t(seconds) * 1000, timer);
    else
        m_wingTimers.Erase(timer);
    FireUserInfoChanged();
}
