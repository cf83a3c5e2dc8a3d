#include "Server/User.h"

#include "Platform/Core/Clock.h"
#include "VUdod_old/Protocol/UserInfoFields.h"

#include <algorithm>

using mavu::love::UserInfo;

Server::User::User(uint64_t uid, const std::string& name, mavu::love::GENDER gender)
    : account(uint32_t(10'000'000 + uid % 4'000'000'000))
{
    for (const UserInfoField& field : userInfoFields)
        field.copy(profile, UserInfo::default_instance());
    profile.set_photo_mark(1);
    profile.mutable_user_privilege();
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
    UserInfo record;
    record.set_seq(profile.seq());
    record.set_uid(Uid());
    record.set_short_id(profile.short_id());
    for (const UserInfoField& field : userInfoFields)
        if (field.isPresent(fields))
            field.copy(record, profile);
    if (fields.has_is_liked())
        record.set_is_liked(likedBy.contains(viewer.Uid()));
    if (fields.has_user_privilege())
        *record.mutable_user_privilege() = profile.user_privilege();
    if (fields.has_photo_mark())
    {
        record.set_mavu_uid(profile.mavu_uid());
        record.set_photo_mark(profile.photo_mark());
        *record.mutable_photos() = profile.photos();
    }
    return record;
}

void Server::User::Edit(const UserInfo& edit)
{
    for (const UserInfoField& field : userInfoFields)
        if (field.isOwn && field.isPresent(edit))
            field.copy(profile, edit);
    // With the mark, the photos of an edit are those to be deleted.
    if (edit.has_photo_mark())
        for (const std::string& photo : edit.photos())
        {
            auto& photos = *profile.mutable_photos();
            if (const auto found = std::ranges::find(photos, photo); found != photos.end())
                photos.erase(found);
        }
    Touch();
}

void Server::User::AddPhoto(const std::string& key)
{
    auto& photos = *profile.mutable_photos();
    photos.Add(std::string(key));
    std::rotate(photos.begin(), photos.end() - 1, photos.end());
    Touch();
}
