#include "Server/Demo.h"

#include "Server/Feature.h"

using namespace mavu::love;

namespace Server
{
Demo::Demo(RoomServer& server, uint64_t uid, bool isWoman)
{
    // The chat's seat icons expect the women on the first seats.
    const Room::Plan plans[] = {{.id = 10888, .showNo = mainRoom, .name = "周末相亲会", .womenFirst = true},
                                {.id = 10520, .showNo = sideRoom, .name = "同城的晚上", .womenFirst = true}};
    for (const Room::Plan& plan : plans)
        m_crowds.emplace_back(server, server.AddRoom(plan),
                              Crowd::Manner{.people = server.settings.people, .seed = plan.showNo});

    // Both rooms' hosts get the same name at first. The side room's host needs another one, as she is on the
    // user's lists.
    User& sideHost = m_crowds.back().Host();
    sideHost.profile.set_name("主持人晓晴");
    sideHost.Touch();
    sideHost.room->TouchMember(sideHost.Uid());

    // The client fills in the rest of the profile when the user first enters a room.
    User& user = server.AddUser(uid, "", GENDER_NONE);
    user.isNew = true;
    user.profile.set_avatar(isWoman ? "woman" : "man");
    if (const Credentials* credentials = server.CredentialsOf(uid))
        user.account = uint32_t(credentials->account);
    server.Tell(&Feature::PrepareUser, user);
}
} // namespace Server
