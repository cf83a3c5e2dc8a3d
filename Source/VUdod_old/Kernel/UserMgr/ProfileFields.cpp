#include "VUdod_old/Kernel/UserMgr/ProfileFields.h"

using mavu::love::UserInfo;

namespace
{
struct Field
{
    ZRUserLevel level;
    bool (*isPresent)(const UserInfo& info);
    void (*copy)(UserInfo& to, const UserInfo& from);
    bool wanted = true;  // the server is asked for it by name
    bool unasked = true; // it is also taken from records that come unasked
};

#define FIELD(name)                                                                                          \
    .isPresent = [](const UserInfo& info) { return info.has_##name(); },                                     \
    .copy = [](UserInfo& to, const UserInfo& from) { to.set_##name(from.name()); }

constexpr ZRUserLevel Brief = ZRUserLevel::Brief;
constexpr ZRUserLevel Full = ZRUserLevel::Full;

// The photos and the peerage are no plain fields and stand beside this table.
constexpr Field fields[] = {
    {.level = Brief, FIELD(name)},
    {.level = Brief, FIELD(gender)},
    {.level = Brief, FIELD(is_liked)},
    {.level = Brief, FIELD(user_type)},
    {.level = Brief, FIELD(popularity)},
    {.level = Brief, FIELD(gift_amount)},
    {.level = Brief, FIELD(avatar)},
    {.level = Brief, FIELD(birthday_year)},
    {.level = Brief, FIELD(birthday_month)},
    {.level = Brief, FIELD(birthday_day)},
    {.level = Brief, FIELD(birth_country)},
    {.level = Brief, FIELD(birth_province)},
    {.level = Brief, FIELD(birth_city)},
    {.level = Brief, FIELD(value_36), .unasked = false},
    {.level = Brief, FIELD(value_37), .unasked = false},
    {.level = Full, FIELD(love_amount)},
    {.level = Full, FIELD(user_tag)},
    {.level = Full, FIELD(trend)},
    {.level = Full, FIELD(dosomething)},
    {.level = Full, FIELD(country)},
    {.level = Full, FIELD(province)},
    {.level = Full, FIELD(city)},
    {.level = Full, FIELD(height)},
    {.level = Full, FIELD(weight)},
    {.level = Full, FIELD(value_25)},
    {.level = Full, FIELD(value_26)},
    {.level = Full, FIELD(mavu_uid), .wanted = false},
    {.level = Full, FIELD(blood_type)},
};
#undef FIELD
} // namespace

UserInfo ProfileFields::Wanted(ZRUserLevel level)
{
    UserInfo wanted;
    wanted.set_seq(0);
    wanted.set_uid(0);
    for (const Field& field : fields)
        if (field.wanted && field.level <= level)
            field.copy(wanted, UserInfo::default_instance());
    if (level == Full)
        wanted.set_photo_mark(0);
    wanted.mutable_user_privilege()->set_uin(0);
    return wanted;
}

void ProfileFields::TakeAnswer(UserInfo& profile, const UserInfo& answer, ZRUserLevel level)
{
    for (const Field& field : fields)
        if (field.level <= level)
            field.copy(profile, answer);
    if (level == Full)
        *profile.mutable_photos() = answer.photos();
}

bool ProfileFields::TakeMissing(UserInfo& profile, const UserInfo& answer)
{
    bool isAnyTaken = false;
    for (const Field& field : fields)
        if (field.isPresent(answer) && !field.isPresent(profile))
        {
            field.copy(profile, answer);
            isAnyTaken = true;
        }
    return isAnyTaken;
}

bool ProfileFields::TakePresent(UserInfo& profile, const UserInfo& record)
{
    bool whole = true;
    for (const Field& field : fields)
    {
        if (!field.unasked)
            continue;
        if (field.isPresent(record))
            field.copy(profile, record);
        else
            whole = false;
    }
    // An empty list of photos looks like a missing one; the mark tells.
    if (record.has_photo_mark())
        *profile.mutable_photos() = record.photos();
    return whole && record.has_photo_mark();
}
