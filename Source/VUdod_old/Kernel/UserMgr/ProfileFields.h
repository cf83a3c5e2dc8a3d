// Which fields of a profile the server gives at which level, and how its records are taken over.
#pragma once

#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "VUdod_old/Protocol/types.pb.h"

namespace ProfileFields
{
// A record that tells the server which fields are wanted: those that are present, whatever their value.
mavu::love::UserInfo Wanted(ZRUserLevel level);

// Takes over an answer to a request of that level. A field that it leaves out is empty from then on.
void TakeAnswer(mavu::love::UserInfo& profile, const mavu::love::UserInfo& answer, ZRUserLevel level);

// Takes from an outdated answer what no other record has brought. False when that is nothing.
bool TakeMissing(mavu::love::UserInfo& profile, const mavu::love::UserInfo& answer);

// Takes over the fields that are present in a record that came unasked, or in an edit. True when none was
// missing.
bool TakePresent(mavu::love::UserInfo& profile, const mavu::love::UserInfo& record);

// Adds to an edit the fields in which `form` differs from `given`.
void TakeChanges(mavu::love::UserInfo& edit, const mavu::love::UserInfo& form,
                 const mavu::love::UserInfo& given);
} // namespace ProfileFields
