#include "VUdod/Base/Util/Net.h"

#include "Platform/Windows/System.h"

#include <gtest/gtest.h>

using namespace ZRUtil::Net;

TEST(Network, CountsAsConnectedByItsState)
{
    EXPECT_EQ(GetNetworkState(), ZRNetworkState::Lan);
    EXPECT_TRUE(IsConnected());

    const struct
    {
        InternetState internet;
        uint32_t state;
        bool counts;
    } cases[] = {
        {{true, 1 | 2 | 4}, 1, true}, {{true, 2 | 4 | 64}, 2, true}, {{true, 4}, 4, true},
        {{true, 8}, 16, true},        {{true, 0}, 0, false},         {{false, 64 | 8 | 32}, 64, false},
        {{false, 8 | 32}, 8, true},   {{false, 32 | 2}, 32, false},  {{false, 2}, 65, false},
    };
    for (const auto& [internet, state, counts] : cases)
    {
        SetInternetState(internet);
        EXPECT_EQ(uint32_t(GetNetworkState()), state);
        EXPECT_EQ(IsConnected(), counts) << state;
    }
    SetInternetState({});
}
