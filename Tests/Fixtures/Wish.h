#pragma once

#include <cstdint>
#include <cstdlib>
#include <string>

// A number that whoever starts the test can set in the environment.
inline uint32_t Wish(const char* name, uint32_t usual)
{
    const char* const value = std::getenv(name);
    return value ? uint32_t(std::stoul(value)) : usual;
}
