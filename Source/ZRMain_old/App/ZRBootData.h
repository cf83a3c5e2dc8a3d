#pragma once

#include "Platform/Core/Data.h"

#include <optional>

// Counts the starts of the client for the server, over all runs.
struct ZRBootData
{
    // Counts one more start, unless the values are those of the last one: that is the same start, tried
    // again.
    void Update(const IKZData& startValues);

    uint32_t channelId = 0;
    uint32_t cycle = 0;    // starts
    uint32_t dayCycle = 0; // … that came a day or more after the last one counted here
    uint32_t lastBootTime = 0;

private:
    std::optional<std::map<std::string, std::u16string>> m_lastValues;
};
