#pragma once

#include "Server/Feature.h"

namespace Server
{
// Serves the movies of gifts, wings and layers, and sees to it that simulated guests have some.
//
// "/movies/Shower?gift=taohua" is Resources/Web/Movies/Shower.xml, with the values of the query filled in.
class MovieFeature final : public Feature
{
public:
    explicit MovieFeature(RoomServer& server);

    // What the wings look like, on a guest's seat and on the host's.
    void ListWings(mavu::love::PropertyList& list) const;
    // Gives wings for a day, on either kind of seat.
    static void GiveWings(User& user);
    static void TakeWings(User& user);

    void PreparePerson(Crowd& crowd, User& user) override;
    void Play(Crowd& crowd) override;

private:
    void GiveMovingHat(Crowd& crowd);

    size_t m_darlings = 0;
};
} // namespace Server
