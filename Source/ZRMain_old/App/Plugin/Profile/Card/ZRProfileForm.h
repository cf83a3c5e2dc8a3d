#pragma once

#include <string>

struct IZRUser;
struct IZRUserModify;

// What the form of the own profile holds.
struct ZRProfileForm
{
    std::u16string nick;
    uint32_t gender = 0;
    uint32_t birthYear = 0, birthMonth = 0, birthDay = 0;
    std::u16string country, province, city;
    uint32_t height = 0, weight = 0; // centimetres, kilograms
    std::u16string heIs, wants, together;

    static ZRProfileForm Of(IZRUser& user);
    // To be committed.
    void WriteTo(IZRUserModify& profile) const;
    bool operator==(const ZRProfileForm&) const = default;
};
