#include "Server/Features/Activity/ActivityFeature.h"

#include "Server/Demo.h"
#include "Server/Features/Wallet/WalletFeature.h"
#include "VUdod_old/Protocol/AnimationType.h"

#include <QJsonObject>

using namespace mavu::love;

namespace Server
{
namespace
{
// Pages that know the user from the start, because the client sets the cookies before it loads them. The page
// of an activity layer is not among them: the client loads it at once, perhaps before it has the cookies. So
// that page is a plain file, which asks for the user later.
constexpr std::pair<const char*, const char*> signedInPages[] = {
    {"/activity/banner", "Activity/Banner.html"},
    {"/activity/welcome", "Activity/Welcome.html"},
    {"/activity/qixi", "Activity/Festival.html"},
    {"/activity/wish", "Activity/Wish.html"},
    {"/lirio_recharge_v2", "Activity/Recharge.html"}};

Web::Reply TellName(const Web::Request&, User& user)
{
    return Web::Json({{"name", QString::fromStdString(user.profile.name())}});
}
} // namespace

ActivityFeature::ActivityFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetActEntranceConfig, &ActivityFeature::GetConfig);
    for (const auto& [path, file] : signedInPages)
        server.web.AddRoute(Web::Get, path,
                            [&server, file = file](const Web::Request&, User& user)
                            { return Web::Page(file, server.Get<WalletFeature>().Describe(user)); });
    Serve(Web::Get, "/activity/me", TellName);
    Serve(Web::Get, "/activity/couple", &ActivityFeature::ShowCouple);
}

// --- Documents

void ActivityFeature::Configure(const Room& room, const std::string& document, bool isInUse)
{
    m_slots[room.Id()].push_back({document, isInUse});
}

void ActivityFeature::Announce(const Room& room, const std::string& document, Web::Values values)
{
    AnimationPush push;
    push.set_type(AnimationType::ActivityDocument);
    push.set_content(Write(document, std::move(values)));
    m_server.Push(room, Push::Animation, push);
}

uint32_t ActivityFeature::GetConfig(Caller& caller, const ActEntranceConfigReq&, ActEntranceConfigRsp& reply)
{
    if (!caller.user.room)
        return Refusal::NotInRoom;
    for (const Slot& slot : m_slots[caller.user.room->Id()])
    {
        ActEntranceConfig& config = *reply.add_configs();
        config.set_value_1(0);
        config.set_value_2(0);
        config.set_enabled(slot.isInUse);
        config.set_value_4("");
        config.set_value_5("");
        config.set_config_json(Write(slot.document));
    }
    return ErrorCode::Success;
}

std::string ActivityFeature::Write(const std::string& document, Web::Values values) const
{
    values["server"] = m_server.web.Url();
    return Web::Page("Activity/" + document, values).body;
}

// --- The demo

// Activities open when the user enters the side room, but not in the main room.
void ActivityFeature::PrepareRoom(Crowd& crowd)
{
    const bool isSideRoom = crowd.room.ShowNo() == Demo::sideRoom;
    Configure(crowd.room, "Banner.json", isSideRoom);
    Configure(crowd.room, "Offers.json", isSideRoom);
}

void ActivityFeature::Play(Crowd& crowd)
{
    if (crowd.room.ShowNo() == Demo::mainRoom && crowd.Happens(Rhythm::banner))
        Announce(crowd.room, "Banner.json");
}

// The next round ends the congratulations of the last one, which may still be running.
void ActivityFeature::OnStage(Room& room)
{
    if (room.crowd && room.Stage() == STAGE_INTRO)
        Announce(room, "CouplesSeen.json");
}

void ActivityFeature::OnCouple(Room& room, User& man, User& woman)
{
    if (room.crowd)
        Announce(room, "Couple.json",
                 {{"man", std::to_string(man.Uid())},
                  {"woman", std::to_string(woman.Uid())},
                  {"time", std::to_string(Rhythm::congratulation * 1000)}});
}

Web::Reply ActivityFeature::ShowCouple(const Web::Request& request)
{
    const auto find = [&](std::string_view who)
    { return m_server.FindUser(QByteArray::fromStdString(request.Value(who)).toULongLong()); };
    const User* const man = find("man");
    const User* const woman = find("woman");
    if (!man || !woman)
        return Web::NotFound();
    return Web::Page("Activity/Couple.html",
                     {{"man", man->profile.name()}, {"woman", woman->profile.name()}});
}
} // namespace Server
