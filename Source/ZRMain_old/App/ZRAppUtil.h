#pragma once

#include "ZRMain_old/App/Include/IZRPluginCenter.h"

struct IZRDatingProcess;
struct IZRFirstChargeMgr;

// Short ways from any plugin to what plugins and their controls need. Whatever is missing on the way gives
// null, 0, false or "".
namespace ZRAppUtil
{
ComPtr<IZRRoom> GetRoom(IZRPlugin* plugin);
uint64_t GetRoomId(IZRPlugin* plugin);
ComPtr<IZRMainWnd> GetMainWnd(IZRPlugin* plugin);
// The host's window, in which the room window lies.
ComPtr<IQVWin> GetMainWndParentHwnd(IZRPlugin* plugin);
// Where a panel is built that floats over the room in which the element lies.
ComPtr<IQVElement> GetMainFrame(IQVElement* element);
ComPtr<IZRPlugin> GetPlugin(IZRPlugin* plugin, ZRPluginKey key);
template <class I>
ComPtr<I> GetPlugin(IZRPlugin* plugin, ZRPluginKey key)
{
    return Query<I>(GetPlugin(plugin, key));
}
ComPtr<IZRDatingProcess> GetDatingProcess(IZRPlugin* plugin);
// The manager behind the plugin for the first recharge.
ComPtr<IZRFirstChargeMgr> GetPlugin13Object(IZRPlugin* plugin);
void ShowProfileCard(IZRPlugin* plugin, uint64_t uid);

// The room's id in decimal.
std::u16string GetRoomIdText(IZRPlugin* plugin);
std::u16string GetHostUidText(IZRPlugin* plugin);

// The user has moved to the live-streaming app.
bool IsMigratedToFlick(uint64_t uid);

// Adds the signed-in user to a web address: uid, gender, and where the user comes from.
std::u16string AppendSelfParams(std::u16string_view url);
// Adds the signed-in user, the room's host and the room.
std::u16string AppendUserParams(std::u16string_view url, IZRPlugin* plugin);
// Follows a "corvane://" link, by the operating system or by the host's shell. The shell opens only links
// into a room: "corvane://StartupApp/?roomId=…&channelid=…&fromid=…". False if the link was not followed.
bool OpenAppLink(std::u16string_view link);
} // namespace ZRAppUtil
