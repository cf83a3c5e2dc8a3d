#include "ZRMain_old/App/Ctrl/ZREndTruthGame.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Core/StringTable.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRTruthActGameMgr.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"

void EndTruthGame(uint64_t uid, IQVWin* window)
{
    const auto game = Util::Core::GetService<IZRTruthActGameMgr>();
    if (!game)
        return;
    if (game->GetUserState(uid) == ZRTruthState::Auction)
    {
        const bool isConfirmed = ZRUtil::Confirm(window, KZLoadString(u"AuctionRunning"));
        // Meanwhile the auction may have found its winner.
        if (!isConfirmed || game->GetUserState(uid) != ZRTruthState::Auction)
            return;
    }
    game->AdminTruthAct(uid, ZRTruthOperation::End);
}
