#pragma once

#include <cstdint>
#include <string>

// Switches for one machine, from the section "Env" of zr\ZREnv.ini in the application data. Each is read
// once: a change of the file counts from the next start on.
namespace ZRUtil::Env
{
std::u16string GetEnvIniPath();
bool HasEnvIni();

// 1 takes the activity layers from zr\activityLayers.json instead of the server's reply.
int32_t GetLayerMode();
// 0 allows everything in the user menu but private chat with oneself.
int32_t GetRightMenuMode();
int32_t GetSdkEnv();
bool IsTestEnv();
int32_t GetWebViewMode();
int32_t GetAlertMode();
// Any number but 0 keeps offers from popping up by themselves.
int32_t GetAutoTest();
// True if the file exists and its "PayEnv" is 0 or missing: then no payment on this machine is real.
bool IsPaySandbox();

// For tests: the next call of each reads the file again.
void Forget();
} // namespace ZRUtil::Env
