#pragma once

#include <cstdint>
#include <string>

struct IZRSeat;
struct IZRUser;
enum class ZRUserLevel : uint32_t;

// How people are described.
namespace ZRUserTexts
{
// False while the profile is on its way. The user's getters then give empty values, which say nothing about
// the user.
bool IsKnown(IZRUser& user, ZRUserLevel level);
// Users without a nick are called by their uid.
std::u16string GetNickOrDefault(IZRUser& user);
// A guest by seat and nick, or by the seat alone while there is no nick.
std::u16string GetGuestName(IZRSeat& seat, const std::u16string& nick = {});
// Leaves out the country if that is China. Users who name no country come from Mars.
std::u16string GetOrigin(const std::u16string& country, const std::u16string& province,
                         const std::u16string& city);
// Whether a person can have this height in centimetres, or this weight in kilograms.
constexpr bool IsMeasure(unsigned number) { return number >= 1 && number <= 250; }
} // namespace ZRUserTexts
