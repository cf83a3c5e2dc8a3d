#pragma once

#include "VUdod_old/Protocol/types.pb.h"

#include <unordered_set>

namespace Server
{
class Room;

// A person whom the server knows, in a room or not.
struct User
{
    User(uint64_t uid, const std::string& name, mavu::love::GENDER gender);

    uint64_t Uid() const { return profile.uid(); }

    // The profile has changed: clients that hold an older version ask for it again.
    void Touch() { profile.set_seq(profile.seq() + 1); }

    // The numbers that change with likes and gifts, as everybody sees them.
    mavu::love::UserInfo Numbers() const;
    // The profile as the viewer sees it, with the fields that the template names. A viewer who has this
    // version already gets only the numbers.
    mavu::love::UserInfo ProfileFor(const User& viewer, const mavu::love::UserInfo& fields,
                                    uint32_t heldVersion) const;
    // Takes over the fields that people may change themselves.
    void Edit(const mavu::love::UserInfo& edit);

    // Puts a photo at the front of the album.
    void AddPhoto(const std::string& key);

    // Every field that a client may ask for is set.
    mavu::love::UserInfo profile;
    uint32_t account;
    // The user has to fill in the profile at the first entry.
    bool isNew = false;
    // Place among the givers of the week: 1 to 10, 0 for none.
    uint32_t wealthRank = 0;
    mavu::love::UserPropertyList properties; // badges and wings
    std::unordered_set<uint64_t> likedBy;
    Room* room = nullptr;
};
} // namespace Server
