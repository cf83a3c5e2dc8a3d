#include "Server/User.h"

#include "Platform/Core/Clock.h"
#include "VUdod_old/Protocol/Messages.h"

#include <algorithm>

using mavu::love::UserInfo;

namespace
{
struct ProfileField
{
    bool (UserInfo::*isSet)() const;
    void (UserInfo::*clear)();
    bool isOwn; // people change it themselves
};

#define FIELD(name, isOwn)                                                                                   \
    {                                                                                                        \
        &UserInfo::has_##name, &UserInfo::clear_##name, isOwn                                                \
    }
constexpr ProfileField profileFields[] = {FIELD(name, true),
                                          FIELD(gender, true),
                                          FIELD(avatar, true),
                                          FIELD(user_tag, true),
                                          FIELD(trend, true),
                                          FIELD(dosomething, true),
                                          FIELD(birthday_year, true),
                                          FIELD(birthday_month, true),
                                          FIELD(birthday_day, true),
                                          FIELD(country, true),
                                          FIELD(province, true),
                                          FIELD(city, true),
                                          FIELD(height, true),
                                          FIELD(weight, true),
                                          FIELD(value_25, true),
                                          FIELD(value_26, true),
                                          FIELD(mavu_uid, true),
                                          FIELD(blood_type, true),
                                          FIELD(birth_country, true),
                                          FIELD(birth_province, true),
                                          FIELD(birth_city, true),
                                          FIELD(is_liked, false),
                                          FIELD(user_type, false),
                                          FIELD(love_amount, false),
                                          FIELD(popularity, false),
                                          FIELD(value_9, false),
                                          FIELD(value_10, false),
                                          FIELD(gift_amount, false),
                                          FIELD(photo_mark, false),
                                          FIELD(value_30, false),
                                          FIELD(value_35, false),
                                          FIELD(value_36, false),
                                          FIELD(value_37, false),
                                          FIELD(value_38, false),
                                          FIELD(short_id, false),
                                          FIELD(value_40, false),
                                          FIELD(user_info_extra, false),
                                          FIELD(behaviour_to_user_info, false),
                                          FIELD(user_privilege, false),
                                          FIELD(value_501, false)};
#undef FIELD

void SetEmptyFields(UserInfo& profile)
{
    profile.set_is_liked(false);
    profile.set_user_type(mavu::love::USER_TYPE_USER);
    profile.set_love_amount(0);
    profile.set_popularity(0);
    profile.set_gift_amount(0);
    profile.set_avatar("");
    profile.set_user_tag("");
    profile.set_trend("");
    profile.set_dosomething("");
    profile.set_birthday_year(0);
    profile.set_birthday_month(0);
    profile.set_birthday_day(0);
    profile.set_country("");
    profile.set_province("");
    profile.set_city("");
    profile.set_height(0);
    profile.set_weight(0);
    profile.set_value_25("");
    profile.set_value_26("");
    profile.set_mavu_uid(0);
    profile.set_photo_mark(1);
    profile.set_blood_type(0);
    profile.set_birth_country("");
    profile.set_birth_province("");
    profile.set_birth_city("");
    profile.set_value_36(0);
    profile.set_value_37(0);
    profile.mutable_user_privilege();
}
} // namespace

Server::User::User(uint64_t uid, const std::string& name, mavu::love::GENDER gender)
    : account(uint32_t(10'000'000 + uid % 4'000'000'000))
{
    SetEmptyFields(profile);
    // Versions grow over a restart of the server too.
    profile.set_seq(uint32_t(Clock::UnixMilliseconds() / 1000));
    profile.set_uid(uid);
    profile.set_short_id(uid);
    profile.set_name(name);
    profile.set_gender(gender);
    properties.set_uid(uid);
}

UserInfo Server::User::Numbers() const
{
    UserInfo numbers;
    numbers.set_seq(profile.seq());
    numbers.set_uid(Uid());
    numbers.set_love_amount(profile.love_amount());
    numbers.set_popularity(profile.popularity());
    numbers.set_gift_amount(profile.gift_amount());
    return numbers;
}

UserInfo Server::User::ProfileFor(const User& viewer, const UserInfo& fields, uint32_t heldVersion) const
{
    if (heldVersion == profile.seq())
    {
        UserInfo record = Numbers();
        record.set_short_id(profile.short_id());
        return record;
    }
    UserInfo record = profile;
    record.set_is_liked(likedBy.contains(viewer.Uid()));
    for (const ProfileField& field : profileFields)
        if (!(fields.*field.isSet)())
            (record.*field.clear)();
    record.set_short_id(profile.short_id());
    if (fields.has_photo_mark())
        record.set_mavu_uid(profile.mavu_uid());
    else
        record.clear_photos();
    return record;
}

void Server::User::Edit(const UserInfo& edit)
{
    UserInfo own = edit;
    for (const ProfileField& field : profileFields)
        if (!field.isOwn)
            (own.*field.clear)();
    // With the mark, the photos of an edit are those to be deleted.
    if (edit.has_photo_mark())
        for (const std::string& photo : edit.photos())
        {
            auto& photos = *profile.mutable_photos();
            if (const auto found = std::ranges::find(photos, photo); found != photos.end())
                photos.erase(found);
        }
    own.clear_photos();
    DropUnknownFields(own);
    own.set_seq(profile.seq() + 1);
    own.set_uid(Uid());
    profile.MergeFrom(own);
}

void Server::User::AddPhoto(const std::string& key)
{
    auto& photos = *profile.mutable_photos();
    photos.Add(std::string(key));
    std::rotate(photos.begin(), photos.end() - 1, photos.end());
    Touch();
}
