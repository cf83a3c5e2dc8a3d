#include "Server/Features/Gift/GiftFeature.h"

namespace Server
{
GiftFeature::GiftFeature(RoomServer& server) : Feature(server) {}

void GiftFeature::Play(Crowd& crowd)
{
    constexpr uint64_t worths[] = {10, 66, 100, 188, 520};
    if (!crowd.Happens(Rhythm::gift))
        return;
    User* const giver = crowd.Somebody();
    const uint64_t receiver = crowd.Pick(crowd.room.Dating().vip_users()).uid();
    if (giver && crowd.room.IsGuest(receiver) && giver->Uid() != receiver)
        m_server.Tell(&Feature::OnGift, crowd.room,
                      Present{*giver, *m_server.FindUser(receiver), crowd.Pick(worths)});
}
} // namespace Server
