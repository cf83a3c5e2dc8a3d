#pragma once

#include "Platform/Com/Types.h"

// The server behind an http or https address.
struct WebOrigin
{
    // Nothing for any other address, nor for one with a user name ("name@host"), which is only used to
    // mislead.
    static std::optional<WebOrigin> Of(std::u16string_view address);

    // The host for people to read. A long one loses its beginning, since its end tells whose it is.
    std::u16string ShownHost() const;
    // "https://host:port", without the rest of the address, which may hold secrets.
    std::u16string ToText() const;

    // True when nobody on the way can read along: the connection is encrypted, or does not leave this
    // machine. Only such servers get a session key.
    bool KeepsSecrets() const;
    // True when the other is the same server, and its connection is no less secure.
    bool Covers(const WebOrigin& other) const;

    bool isSecure = false;
    std::u16string host; // in lower case
    uint16_t port = 0;   // 0: that of the scheme
};
