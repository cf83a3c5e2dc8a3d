#include "VUdod/Base/Util/Env.h"

#include "Tests/Platform/OwnFolder.h"

#include <gtest/gtest.h>

using namespace ZRUtil::Env;

namespace
{
class EnvTest : public testing::Test
{
protected:
    EnvTest() { Forget(); }
    ~EnvTest() override { Forget(); }

    void Write(std::string_view switches)
    {
        FS::WriteFile(folder.path + u"/zr/ZREnv.ini", "[Env]\n" + std::string(switches));
    }

    const OwnFolder folder;
};
} // namespace

TEST_F(EnvTest, SwitchesAreReadOnce)
{
    EXPECT_EQ(GetRightMenuMode(), 1);
    EXPECT_FALSE(IsTestEnv());
    Write("RightMenuMode=0\nSDKEnv=3\nWebViewMode=1\n");
    EXPECT_EQ(GetRightMenuMode(), 1);
    EXPECT_FALSE(IsTestEnv());
    EXPECT_EQ(GetWebViewMode(), 1) << "nobody has asked before";
}

TEST_F(EnvTest, ValuesThatASwitchDoesNotKnowCountAsMissing)
{
    Write("LayerMode=7\nRightMenuMode=5\nSDKEnv=4\nWebViewMode=2\nAlertMode=7\n");
    EXPECT_EQ(GetLayerMode(), 0);
    EXPECT_EQ(GetRightMenuMode(), 1);
    EXPECT_EQ(GetSdkEnv(), 1);
    EXPECT_EQ(GetWebViewMode(), 0);
    EXPECT_EQ(GetAlertMode(), 7);
    EXPECT_EQ(GetAutoTest(), 0);
}

TEST_F(EnvTest, ANegativeValueIsNotZero)
{
    Write("RightMenuMode=-1\nSDKEnv=-1\nAlertMode=-7\n");
    EXPECT_EQ(GetRightMenuMode(), 1);
    EXPECT_FALSE(IsTestEnv());
    EXPECT_EQ(GetAlertMode(), -7);
}

TEST_F(EnvTest, PaymentsAreRealWithoutTheFileOrWhenItSaysSo)
{
    EXPECT_FALSE(IsPaySandbox());
    Write("");
    EXPECT_FALSE(IsPaySandbox()) << "decided once";
    for (const auto& [line, isSandbox] : {std::pair("", true), {"PayEnv=0", true}, {"PayEnv=1", false}})
    {
        Forget();
        Write(line);
        EXPECT_EQ(IsPaySandbox(), isSandbox) << line;
    }
}
