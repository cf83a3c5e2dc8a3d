#pragma once

#include "Server/User.h"

#include <random>

namespace Server
{
// Invents a person: name, age, home, words about herself or himself, photos. The uid becomes part of the
// picture keys, so that everybody has a face of their own.
void Invent(User& user, mavu::love::GENDER gender, std::mt19937& dice);

// A number from 0 to `count` - 1.
inline size_t Roll(std::mt19937& dice, size_t count) { return count ? dice() % count : 0; }
template <class List>
const auto& Pick(std::mt19937& dice, const List& list)
{
    return list[Roll(dice, std::size(list))];
}
} // namespace Server
