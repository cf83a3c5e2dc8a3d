#include "Server/Features/Movie/MovieFeature.h"

#include "Server/Features/Gift/GiftFeature.h"
#include "Server/Features/Gift/Shop.h"
#include "Server/Features/Wallet/WalletFeature.h"

#include <QJsonObject>

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr struct
{
    const char* key;
    const char* path;
    int width;
    int height;
} wings[] = {{"vip_wing", "/movies/Wing", 129, 104}, {"host_wing", "/movies/HostWing", 200, 120}};

// One in so many people has wings.
constexpr uint64_t winged = 4;

void Add(PropertyList& list, const char* key, const QJsonObject& content)
{
    PropertyItem& item = *list.add_items();
    item.set_key_name(key);
    item.set_content(Web::Json(content).body);
}

Web::Reply ShowMovie(const Web::Request& request)
{
    return Web::Page("Movies/" + request.rest + ".xml", request.values);
}
} // namespace

MovieFeature::MovieFeature(RoomServer& server) : Feature(server) { Serve(Web::Get, "/movies/*", ShowMovie); }

void MovieFeature::ListWings(PropertyList& list) const
{
    for (const auto& [key, path, width, height] : wings)
        Add(list, key,
            {{"flash_url", m_server.web.Url(path).c_str()},
             {"flash_width", width},
             {"flash_height", height}});
}

void MovieFeature::GiveWings(User& user)
{
    TakeWings(user);
    for (const auto& wing : wings)
        Add(*user.properties.mutable_property_list(), wing.key, {{"survival_time", 24 * 3600}});
}

void MovieFeature::TakeWings(User& user)
{
    user.properties.clear_property_list();
    if (user.room)
        user.room->TouchMember(user.Uid());
}

void MovieFeature::PreparePerson(Crowd& crowd, User& user)
{
    if (&user == &crowd.Host() || user.Uid() % winged == 0)
        GiveWings(user);
}

void MovieFeature::Play(Crowd& crowd)
{
    if (crowd.Happens(Rhythm::movingHat))
        GiveMovingHat(crowd);
}

// Small gifts alone would take all evening to make a hat move, so one guest is given wings for a while, and
// all the balloons that an admirer has saved up.
void MovieFeature::GiveMovingHat(Crowd& crowd)
{
    constexpr uint32_t firstMovingHat = 400;
    constexpr uint32_t savings[] = {600, 380, 940, 470, 1150};
    const auto guests = crowd.Guests();
    if (guests.empty() || std::ranges::any_of(crowd.room.Dating().vip_users(), [](const VipUser& seat)
                                              { return seat.dating_level_new() >= firstMovingHat; }))
        return;
    User& darling = *guests[++m_darlings % guests.size()];
    if (!darling.properties.has_property_list())
    {
        GiveWings(darling);
        crowd.After(Rhythm::wings, [&darling] { TakeWings(darling); });
    }
    User* const somebody = crowd.Somebody();
    User& admirer = somebody == &darling ? crowd.Host() : *somebody;
    const uint32_t balloons = savings[m_darlings % std::size(savings)];
    m_server.Get<WalletFeature>().Of(admirer).stock[Shop::balloon] += balloons;
    m_server.Get<GiftFeature>().Give(admirer, darling, Shop::balloon, balloons);
}
} // namespace Server
