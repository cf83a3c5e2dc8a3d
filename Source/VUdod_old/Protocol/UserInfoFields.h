#pragma once

#include "VUdod_old/Protocol/types.pb.h"

// How client and server treat one plain field of a profile. The photos and the peerage are no plain fields:
// client and server treat them outside of this table.
struct UserInfoField
{
    // An edit changes all parts of these or none: half of a new date and half of the old one would be
    // neither.
    enum Whole
    {
        None,
        Birthday,
        Home
    };

    bool (*isPresent)(const mavu::love::UserInfo& info);
    void (*copy)(mavu::love::UserInfo& to, const mavu::love::UserInfo& from);
    bool (*differs)(const mavu::love::UserInfo& one, const mavu::love::UserInfo& other);
    bool isBrief = false;     // also asked for when a short profile will do
    bool isOwn = true;        // people change it themselves
    bool isWanted = true;     // the client asks for it by name
    bool comesUnasked = true; // the client also takes it from records that come unasked
    Whole partOf = None;
};

#define FIELD(name)                                                                                          \
    .isPresent = [](const mavu::love::UserInfo& info) { return info.has_##name(); },                         \
    .copy = [](mavu::love::UserInfo& to, const mavu::love::UserInfo& from) { to.set_##name(from.name()); },  \
    .differs = [](const mavu::love::UserInfo& one, const mavu::love::UserInfo& other)                        \
    { return one.name() != other.name(); }
inline constexpr UserInfoField userInfoFields[] = {
    {FIELD(name), .isBrief = true},
    {FIELD(gender), .isBrief = true},
    {FIELD(is_liked), .isBrief = true, .isOwn = false},
    {FIELD(user_type), .isBrief = true, .isOwn = false},
    {FIELD(popularity), .isBrief = true, .isOwn = false},
    {FIELD(gift_amount), .isBrief = true, .isOwn = false},
    {FIELD(avatar), .isBrief = true},
    {FIELD(birthday_year), .isBrief = true, .partOf = UserInfoField::Birthday},
    {FIELD(birthday_month), .isBrief = true, .partOf = UserInfoField::Birthday},
    {FIELD(birthday_day), .isBrief = true, .partOf = UserInfoField::Birthday},
    {FIELD(birth_country), .isBrief = true},
    {FIELD(birth_province), .isBrief = true},
    {FIELD(birth_city), .isBrief = true},
    {FIELD(value_36), .isBrief = true, .isOwn = false, .comesUnasked = false},
    {FIELD(value_37), .isBrief = true, .isOwn = false, .comesUnasked = false},
    {FIELD(love_amount), .isOwn = false},
    {FIELD(user_tag)},
    {FIELD(trend)},
    {FIELD(dosomething)},
    {FIELD(country), .partOf = UserInfoField::Home},
    {FIELD(province), .partOf = UserInfoField::Home},
    {FIELD(city), .partOf = UserInfoField::Home},
    {FIELD(height)},
    {FIELD(weight)},
    {FIELD(value_25)},
    {FIELD(value_26)},
    {FIELD(mavu_uid), .isWanted = false},
    {FIELD(blood_type)},
};
#undef FIELD
