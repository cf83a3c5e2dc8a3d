#include "ZRMain_old/App/Plugin/VipSeats/Audio/MusicPlayerMgr.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"
#include "Platform/Windows/Registry.h"
#include "VUdod/Base/Util/Core.h"

#include <algorithm>

namespace
{
constexpr struct Player
{
    std::u16string_view name;
    std::u16string_view key;
    std::u16string_view value;   // empty: the key's default value
    std::u16string_view program; // empty: the value names the program, not its folder
} players[] = {
    {u"PolluxMusic", uR"(Software\Corvane\PolluxMusic)", u"Install", u"PolluxMusic.exe"},
    {u"Tamsel2012", uR"(Software\Tamsel)", u"AppPath", u"Tamsel.exe"},
    {u"Tamsel7", uR"(Software\Tamsel)", u"AppPath", u"Tamsel7.exe"},
    {u"Tamsel", uR"(Software\Microsoft\Windows\CurrentVersion\App Paths\Tamsil.exe)", u"", u""},
    {u"SavloMusic", uR"(Software\SLVMUSIC)", u"SLVMUSIC_HOME", uR"(bin\SlvMusic.exe)"},
    {u"SavloMusic", uR"(Software\Microsoft\Windows\CurrentVersion\Uninstall\SlvMusic7)", u"InstallLocation",
     u"SlvMusic.exe"},
    {u"TTPlayer", uR"(Software\Microsoft\Windows\CurrentVersion\App Paths\TTPlayer.exe)", u"", u""},
    {u"Winamp", uR"(Software\Winamp)", u"", u"winamp.exe"},
    {u"WindowsMediaPlayer", uR"(Software\Microsoft\MediaPlayer)", u"Installation Directory", u"wmplayer.exe"},
    {u"BaiduMsic", uR"(Software\Baidu\BaiduMusic)", u"InstallDir", u"BaiduMusic.exe"},
};

constexpr char16_t storeDomain[] = u"MusicPlayerMgr";
constexpr char storeKey[] = "music_player";

// Empty when the player is not installed under that root.
std::u16string ProbePlayer(const Player& player, RegistryRoot root)
{
    constexpr size_t longest = 129; // 260 bytes with the closing zero
    const std::u16string value = ReadRegistryText(root, player.key, player.value);
    if (value.empty() || value.size() > longest)
        return {};
    std::u16string path = Util::Text::ReplaceAll(value, u"%ProgramFiles%", GetProgramFilesFolder());
    path = FS::ConvertToPureFile(FS::CombineQNC(path, player.program));
    if (path.ends_with(u'/'))
        path.pop_back();
    return FS::IsFileExist(path) ? path : u"";
}
} // namespace

std::vector<MusicPlayerInfo> MusicPlayerMgr::GetInstalledPlayers()
{
    std::vector<MusicPlayerInfo> installed;
    for (const Player& player : players)
        for (const RegistryRoot root : {RegistryRoot::LocalMachine, RegistryRoot::CurrentUser})
            if (std::u16string path = ProbePlayer(player, root); !path.empty())
            {
                installed.push_back({player.name, std::move(path)});
                break;
            }
    return installed;
}

std::u16string MusicPlayerMgr::GetSelectedPlayer()
{
    const auto domain = ZRUtil::Core::OpenStore(storeDomain);
    const std::u16string name = domain ? domain->GetText(storeKey) : u"";
    return name.empty() ? std::u16string(players[0].name) : name;
}

void MusicPlayerMgr::SelectPlayer(std::u16string_view name)
{
    if (const auto domain = ZRUtil::Core::OpenStore(storeDomain))
        domain->SetText(storeKey, name);
}

std::u16string MusicPlayerMgr::GetPlayerPath()
{
    const auto installed = GetInstalledPlayers();
    if (installed.empty())
        return {};
    const auto chosen = std::ranges::find(installed, GetSelectedPlayer(), &MusicPlayerInfo::name);
    return (chosen == installed.end() ? installed.front() : *chosen).path;
}
