#pragma once

#include <cstdint>
#include <string>

// What people fill in about themselves.
struct ZRProfileForm
{
    std::u16string nick;
    uint32_t gender = 0;
    uint32_t birthYear = 0, birthMonth = 0, birthDay = 0;
    std::u16string country, province, city;
    uint32_t height = 0, weight = 0; // centimetres, kilograms
    std::u16string heIs, wants, together;
};
