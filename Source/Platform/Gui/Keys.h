#pragma once

#include <cstdint>

// The Windows key codes that keyboard messages carry. That of a letter or a digit is its capital: 'A', '7'.
namespace QVKey
{
enum : uint32_t
{
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Shift = 16,
    Control = 17,
    Alt = 18,
    Escape = 27,
    Space = 32,
    PageUp = 33,
    PageDown = 34,
    End = 35,
    Home = 36,
    Left = 37,
    Up = 38,
    Right = 39,
    Down = 40,
    Insert = 45,
    Delete = 46,
    F1 = 112
};
} // namespace QVKey
