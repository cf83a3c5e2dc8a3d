#pragma once

#include <string>
#include <vector>

struct MusicPlayerInfo
{
    std::u16string_view name; // also the key of its text
    std::u16string path;
};

// The music players of this computer, looked for anew at every call, and the user's choice among them, which
// outlasts the program.
namespace MusicPlayerMgr
{
// Two installations of one player are two entries.
std::vector<MusicPlayerInfo> GetInstalledPlayers();
std::u16string GetSelectedPlayer();
void SelectPlayer(std::u16string_view name);
// The path of the chosen player, else of the first that is installed; empty when none is.
std::u16string GetPlayerPath();
} // namespace MusicPlayerMgr
