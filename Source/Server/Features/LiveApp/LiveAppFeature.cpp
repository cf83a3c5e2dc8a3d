#include "Server/Features/LiveApp/LiveAppFeature.h"

#include "Server/Demo.h"

using namespace corvane::im::bj;

namespace Server
{
namespace
{
Web::Reply ShowAnchor(const Web::Request& request, User&)
{
    return Web::Page("LiveApp/Anchor.html", {{"name", request.Value("anchorNick")},
                                             {"head", request.Value("anchorHead")},
                                             {"number", request.Value("anchorFlickId")}});
}

Web::Reply ShowGuide(const Web::Request&, User& user)
{
    return Web::Page("LiveApp/Guide.html", {{"name", user.profile.name()}});
}

Web::Reply ShowPrivilege(const Web::Request& request, User&)
{
    const bool hasMoved = request.Value("isFlickUser") == "true";
    return Web::Page("LiveApp/Privilege.html", {{"name", request.Value("userNick")},
                                                {"offer", hasMoved ? "这些特权已经放进你的 Flick 账号"
                                                                   : "第一次登录 Flick，就能领到这些特权"}});
}
} // namespace

LiveAppFeature::LiveAppFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::BatchGetUserFlickInfo, &LiveAppFeature::GetAccounts);
    Serve(Web::Get, "/tessaly/pc/user_migrate/index.html", ShowAnchor);
    Serve(Web::Get, "/tessaly/pc/user_migrate/guide.html", ShowGuide);
    Serve(Web::Get, "/tessaly/pc/user_migrate/dialog.html", ShowPrivilege);
}

// Users get a record when they have moved. The user who asks always gets one, since it also says whether to
// show the privilege page.
uint32_t LiveAppFeature::GetAccounts(Caller& caller, const BatchGetUserFlickInfoReq& request,
                                     BatchGetUserFlickInfoRsp& reply)
{
    reply.set_result(0);
    const Campaign campaign = caller.user.room ? m_campaigns[caller.user.room->Id()] : Campaign();
    reply.set_guide_frequency(campaign.guide);
    reply.set_privilege_frequency(campaign.privilege);
    for (const uint64_t uid : request.user_id_list())
        if (const User* const user = m_server.FindUser(uid);
            user == &caller.user || (user && m_moved.contains(uid)))
            Describe(*user, *reply.add_user_info_list());
    return ErrorCode::Success;
}

void LiveAppFeature::Describe(const User& user, FlickUserInfo& account) const
{
    account.set_uin(user.account);
    account.set_zr_uid(user.Uid());
    account.set_in_white_list(m_whiteList.contains(user.Uid()));
    account.set_exist(m_moved.contains(user.Uid()));
    if (!account.exist())
        return;
    account.set_flick_uid(user.Uid());
    account.set_flick_id(user.account);
    account.set_nick_name(user.profile.name());
}

// The host and one in ten of the simulated people have moved to the live app.
void LiveAppFeature::PreparePerson(Crowd& crowd, User& user)
{
    if ((user.Uid() - crowd.Host().Uid()) % 10 == 0)
        Move(user);
}

void LiveAppFeature::PrepareRoom(Crowd& crowd)
{
    constexpr uint64_t day = 24 * 60 * 60;
    if (m_server.settings.hasGuides && crowd.room.ShowNo() == Demo::sideRoom)
        SetCampaign(crowd.room, {.guide = day, .privilege = day});
}
} // namespace Server
