#pragma once

#include "Platform/Com/Types.h"

// Who is behind an http or https address.
struct WebOrigin
{
    // Nothing for any other address, nor for one with a name and "@" before its host, which only misleads.
    static std::optional<WebOrigin> Of(std::u16string_view address);

    // Nobody on the way can read along: the line is encrypted, or does not leave this machine. A session key
    // goes nowhere else.
    bool KeepsSecrets() const;
    // The other is the same server, on a line that is no worse.
    bool Covers(const WebOrigin& other) const;

    bool isSecure = false;
    std::u16string host; // in lower case
    uint16_t port = 0;   // 0: that of the scheme
};
