#pragma once

#include <span>
#include <string_view>

// The ready-made questions of the truth game.
namespace Server::Library
{
struct Entry
{
    std::string_view question;
    std::string_view answer; // of a simulated guest
};

std::span<const Entry> Entries();
} // namespace Server::Library
