#pragma once

#include <cstdint>
#include <span>
#include <string_view>

// The gifts on offer.
namespace Server::Shop
{
struct Article
{
    uint32_t id;
    std::string_view name;
    uint32_t price; // in beans; what costs nothing cannot be bought
    std::string_view picture;
    std::string_view movie = {}; // for up to nine at once; cheap gifts have no movie at all
};

// The ids of gifts that the code needs by name.
inline constexpr uint32_t candy = 1;
inline constexpr uint32_t kiss = 2;
inline constexpr uint32_t teddy = 5;
inline constexpr uint32_t balloon = 991;
inline constexpr uint32_t goldenRose = 997;
inline constexpr uint32_t purpleRose = 998;
inline constexpr uint32_t flower = 9999;

// All gifts, from cheap to dear.
std::span<const Article> Articles();
// Null for an id that is not on offer.
const Article* Find(uint32_t id);
} // namespace Server::Shop
