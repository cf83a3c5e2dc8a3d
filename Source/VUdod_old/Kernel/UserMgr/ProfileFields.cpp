#include "VUdod_old/Kernel/UserMgr/ProfileFields.h"

#include "VUdod_old/Protocol/UserInfoFields.h"

using mavu::love::UserInfo;

static bool IsGivenAt(ZRUserLevel level, const UserInfoField& field)
{
    return field.isBrief || level == ZRUserLevel::Full;
}

UserInfo ProfileFields::Wanted(ZRUserLevel level)
{
    UserInfo wanted;
    wanted.set_seq(0);
    wanted.set_uid(0);
    for (const UserInfoField& field : userInfoFields)
        if (field.isWanted && IsGivenAt(level, field))
            field.copy(wanted, UserInfo::default_instance());
    if (level == ZRUserLevel::Full)
        wanted.set_photo_mark(0);
    wanted.mutable_user_privilege()->set_uin(0);
    return wanted;
}

void ProfileFields::TakeAnswer(UserInfo& profile, const UserInfo& answer, ZRUserLevel level)
{
    for (const UserInfoField& field : userInfoFields)
        if (IsGivenAt(level, field))
            field.copy(profile, answer);
    if (level == ZRUserLevel::Full)
        *profile.mutable_photos() = answer.photos();
}

bool ProfileFields::TakeMissing(UserInfo& profile, const UserInfo& answer)
{
    bool isAnyTaken = false;
    for (const UserInfoField& field : userInfoFields)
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
    for (const UserInfoField& field : userInfoFields)
    {
        if (!field.comesUnasked)
            continue;
        if (field.isPresent(record))
            field.copy(profile, record);
        else
            whole = false;
    }
    // An empty list of photos looks like a missing one; photo_mark tells which it is.
    if (record.has_photo_mark())
        *profile.mutable_photos() = record.photos();
    return whole && record.has_photo_mark();
}

void ProfileFields::TakeChanges(UserInfo& edit, const UserInfo& form, const UserInfo& given)
{
    for (const UserInfoField& changed : userInfoFields)
        if (changed.differs(form, given))
            for (const UserInfoField& field : userInfoFields)
                if (&field == &changed || (field.partOf && field.partOf == changed.partOf))
                    field.copy(edit, form);
}
