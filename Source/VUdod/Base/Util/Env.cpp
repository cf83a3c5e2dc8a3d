#include "VUdod/Base/Util/Env.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Paths.h"

#include <limits>
#include <optional>
#include <string>

namespace ZRUtil::Env
{
namespace
{
struct Switch
{
    const char16_t* key;
    int32_t missing;
    int32_t greatest = std::numeric_limits<int32_t>::max(); // if this is given, the least is 0
    std::optional<int32_t> value = std::nullopt;

    int32_t Get()
    {
        if (!value)
        {
            const int32_t read = GetPrivateProfileIntW(u"Env", key, missing, GetEnvIniPath());
            const bool isRestricted = greatest != std::numeric_limits<int32_t>::max();
            value = isRestricted && (read < 0 || read > greatest) ? missing : read;
        }
        return *value;
    }
};

struct Switches
{
    Switch layerMode{u"LayerMode", 0, 1};
    Switch rightMenuMode{u"RightMenuMode", 1, 1};
    Switch sdkEnv{u"SDKEnv", 1, 3};
    Switch webViewMode{u"WebViewMode", 0, 1};
    Switch alertMode{u"AlertMode", 0};
    Switch autoTest{u"AutoTest", 0};
    Switch payEnv{u"PayEnv", 0};
    std::optional<bool> isPaySandbox;
};
Switches switches;
} // namespace

std::u16string GetEnvIniPath() { return FS::CombineQNC(FS::GetAppDataFolder(), u"zr\\ZREnv.ini"); }
bool HasEnvIni() { return FS::IsFileExist(GetEnvIniPath()); }

int32_t GetLayerMode() { return switches.layerMode.Get(); }
int32_t GetRightMenuMode() { return switches.rightMenuMode.Get(); }
int32_t GetSdkEnv() { return switches.sdkEnv.Get(); }
bool IsTestEnv() { return GetSdkEnv() == 0 || GetSdkEnv() == 3; }
int32_t GetWebViewMode() { return switches.webViewMode.Get(); }
int32_t GetAlertMode() { return switches.alertMode.Get(); }
int32_t GetAutoTest() { return switches.autoTest.Get(); }

bool IsPaySandbox()
{
    if (!switches.isPaySandbox)
        switches.isPaySandbox = HasEnvIni() && switches.payEnv.Get() == 0;
    return *switches.isPaySandbox;
}

void Forget() { switches = {}; }
} // namespace ZRUtil::Env
