#include "VUdod_old/Kernel/UserMgr/ZRUserProperties.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/MovieServer.h"
#include "Platform/Core/Text.h"
#include "VUdod/Base/Util/Json.h"
#include "VUdod_old/Kernel/UserMgr/IZRUserInner.h"
#include "VUdod_old/Kernel/UserMgr/ZRUserBadgeInfo.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/activity.pb.h"

#include <json/json.h>

using namespace mavu::love;

namespace
{
constexpr uint64_t askAgainAfter = 30'000; // milliseconds
constexpr uint32_t listIconSize = 16;

// {"flash_url": "…", "flash_width": 300, "flash_height": 200}
std::optional<WingInfo> ParseWing(const std::string& text)
{
    const auto json = ZRUtil::Json::Parse(text);
    if (!json)
        return std::nullopt;
    const auto url = ZRUtil::Json::GetString(*json, "flash_url");
    const auto width = ZRUtil::Json::GetInt(*json, "flash_width");
    const auto height = ZRUtil::Json::GetInt(*json, "flash_height");
    if (!url || url->empty() || !width || !height)
        return std::nullopt;
    return WingInfo{Util::Convert::WSFromUtf8(*url), *width, *height};
}
} // namespace

void ZRUserProperties::GetPropertyList()
{
    m_list.Ask(Command::GetProperty, GetPropertyReq(),
               [this](const GetPropertyRsp& response) { OnPropertyList(response); });
}

void ZRUserProperties::OnPropertyList(const GetPropertyRsp& response)
{
    const size_t badgesBefore = m_badges.size();
    for (const BadgeItem& item : response.badge_items())
    {
        if (!item.badge_id())
            continue;
        const auto badge = Make<ZRBadgeInfo>();
        badge->Load(item);
        m_badges[{item.badge_id(), item.badge_level()}] = badge;
    }
    for (const auto& [key, badge] : m_badges)
        badge->LoadIcon(listIconSize);

    bool hasNewWings = false;
    for (const PropertyItem& item : response.property_list().items())
        for (Wing& wing : m_wings)
            if (item.key_name() == wing.key)
                if (const auto info = ParseWing(item.content()))
                {
                    hasNewWings |= info->flashUrl != wing.info.flashUrl;
                    wing.info = *info;
                    if (IsOnMovieServer(info->flashUrl))
                        wing.animation.Download(info->flashUrl);
                }
    // The server may have said that a user wears these wings before it said what the wings look like.
    if (hasNewWings)
        for (const auto& [uid, worn] : m_worn)
            PutOnWings(uid);
    if (m_badges.size() > badgesBefore)
        m_onNewBadges();
}

ComPtr<IZRBadgeInfo> ZRUserProperties::GetBadgeInfoById(uint32_t id, uint32_t level)
{
    const auto known = m_badges.find({id, level});
    if (known != m_badges.end())
        return known->second;
    Util::Log::Write(Util::Log::Information, u"UserMgr", u"Getbadgeinfobyid invalid argument: %d, %d", id,
                     level);
    return nullptr;
}

bool ZRUserProperties::GetUserProperties(uint64_t uid, ZRPropertyType type)
{
    const uint64_t now = Clock::Now64();
    std::erase_if(m_questions,
                  [=](const auto& question) { return now - question.second.askedAt >= askAgainAfter; });
    const auto [question, isNew] = m_questions.try_emplace({uid, type});
    if (!isNew)
        return false;
    question->second.askedAt = now;
    BatchGetUserPropertyReq request;
    request.add_uids(uid);
    request.set_property_type(UserPropertyType(type));
    question->second.properties.Ask(Command::BatchGetUserProperty, request,
                                    [=, this](const ZRReply& reply, const BatchGetUserPropertyRsp& response)
                                    {
                                        if (reply.Succeeded())
                                            OnUserProperties(reply, response, type);
                                    });
    return true;
}

void ZRUserProperties::OnUserProperties(const ZRReply& reply, const BatchGetUserPropertyRsp& response,
                                        ZRPropertyType type)
{
    const ComPtr<IZRUserMgr> held = &m_users;
    for (const UserPropertyList& properties : response.user_property_list())
    {
        const auto user = Query<IZRUserInner>(m_users.GetUser(properties.uid(), false));
        if (!user)
            continue;
        std::vector<ComPtr<IZRUserBadgeInfo>> badges;
        for (const UserBadgeInfo& info : properties.badge_list().infos())
        {
            if (!info.badge_id())
                continue;
            const auto badge = Make<ZRUserBadgeInfo>();
            badge->Load(properties.uid(), info);
            badges.push_back(badge);
        }
        // No list means that the badges are as they were.
        if (properties.badge_list().infos_size())
            user->SetBadgeList(type, std::move(badges));
        if (m_worn[properties.uid()].news.Accept(reply))
            TakeWings(properties);
    }
}

void ZRUserProperties::ApplyUserProperties(const UserPropertyList& properties)
{
    m_worn[properties.uid()].news.Renew();
    TakeWings(properties);
}

void ZRUserProperties::TakeWings(const UserPropertyList& properties)
{
    Worn& worn = m_worn[properties.uid()];
    worn.properties = properties.property_list();
    worn.since = Clock::Now64();
    PutOnWings(properties.uid());
}

void ZRUserProperties::PutOnWings(uint64_t uid)
{
    const auto user = m_users.GetUser(uid, false);
    if (!user)
        return;
    const Worn& worn = m_worn[uid];
    const auto passed = int64_t((Clock::Now64() - worn.since) / 1000);
    // The items are copied, as others hear of each wing, and may bring news meanwhile.
    const auto items = worn.properties.items();
    for (const Wing& wing : m_wings)
    {
        if (items.empty())
            (user->*wing.putOn)({}, 0);
        for (const PropertyItem& item : items)
            if (item.key_name() == wing.key)
                if (const auto seconds = ZRUtil::Json::ParseSurvivalTime(item.content()))
                    (user->*wing.putOn)(wing.info, uint32_t(std::max<int64_t>(*seconds - passed, 0)));
    }
}
