#include "Server/Features/Profile/ProfileFeature.h"

#include "Server/Demo.h"
#include "Server/Features/Movie/MovieFeature.h"
#include "Server/Features/Profile/Portrait.h"
#include "VUdod_old/Protocol/user.pb.h"

#include <QJsonObject>

#include <algorithm>

using namespace mavu::love;

namespace Server
{
namespace
{
constexpr int mostUsersAtOnce = 100;
constexpr int mostPhotos = 10;
constexpr uint32_t badgeKinds = 7;
constexpr uint32_t badgeLevels = 3;

GetPropertyRsp InventBadges()
{
    constexpr std::string_view names[badgeKinds] = {"人气之星", "金牌红娘",   "幸运草", "麦霸",
                                                    "夜猫子",   "真心话达人", "老朋友"};
    GetPropertyRsp badges;
    for (uint32_t badge = 1; badge <= badgeKinds; ++badge)
        for (uint32_t level = 1; level <= badgeLevels; ++level)
        {
            BadgeItem& item = *badges.add_badge_items();
            item.set_badge_id(badge);
            item.set_badge_level(level);
            item.set_badge_name(std::string(names[badge - 1]));
            item.set_badge_pic(std::to_string(badge) + "-" + std::to_string(level));
            item.set_badge_unit("分");
        }
    return badges;
}

void Decorate(Crowd& crowd, User& user, uint32_t badge)
{
    UserBadgeInfo& info = *user.properties.mutable_badge_list()->add_infos();
    info.set_badge_id(badge);
    info.set_badge_level(1 + uint32_t(crowd.Roll(badgeLevels)));
    info.set_badge_txt("再努力一下就能升级");
    info.set_score_to_next(uint32_t(crowd.Roll(1000)));
    info.set_badge_score(uint32_t(crowd.Roll(5000)));
}

// What makes a card look different from the others.
constexpr void (*peculiarities[])(Crowd&, User&) = {
    [](Crowd&, User& user)
    {
        user.profile.clear_photos();
        for (int photo = mostPhotos; photo > 0; --photo)
            user.profile.add_photos(user.profile.avatar() + "-" + std::to_string(photo));
    },
    [](Crowd& crowd, User& user)
    {
        user.properties.clear_badge_list();
        for (uint32_t badge = 1; badge <= badgeKinds; ++badge)
            Decorate(crowd, user, badge);
    },
    [](Crowd&, User& user) { user.profile.clear_photos(); },
    [](Crowd&, User& user)
    {
        user.profile.set_country("");
        user.profile.set_birth_country("");
    },
    [](Crowd&, User& user) { user.profile.set_height(0); },
    [](Crowd&, User& user)
    { user.profile.set_name("想和你一起去很远很远的地方看海的" + user.profile.name()); },
};

uint32_t GetProfiles(Caller& caller, const GetUserInfoReq& request, GetUserInfoRsp& reply)
{
    if (request.id_seq_list_size() > mostUsersAtOnce)
        return Refusal::BadRequest;
    for (const UserIdSeq& wanted : request.id_seq_list())
    {
        const User* user = caller.server.FindUser(wanted.uid());
        *reply.add_user_info_list() = (user ? *user : User(wanted.uid(), "", GENDER_NONE))
                                          .ProfileFor(caller.user, request.info(), wanted.seq());
    }
    return ErrorCode::Success;
}

// Each waiting list is for one gender, and clients take the gender from the list.
void ChangeWaitingList(Room& room, const User& user, GENDER formerGender)
{
    const auto& waiting = room.Waiting(formerGender);
    const auto entry = std::ranges::find(waiting, user.Uid(), &WaitingUser::uid);
    if (entry == waiting.end())
        return;
    const uint32_t micFlag = entry->mic_flag();
    room.StopWaiting(user.Uid());
    room.Wait(user.Uid(), micFlag);
}

uint32_t EditProfile(Caller& caller, const EditUserInfoReq& request)
{
    const UserInfo& edit = request.user_info();
    User& user = caller.user;
    if (edit.uid() != user.Uid())
        return Refusal::BadRequest;
    // A newcomer's client sends a name that the user did not choose. It is accepted even if somebody else has
    // it, or the newcomer could not enter the room.
    const bool isNameChosen = edit.has_name() && edit.name() != user.profile.name() && !user.isNew;
    const auto hasName = [&](const auto& entry) { return entry.second.profile.name() == edit.name(); };
    if (isNameChosen && std::ranges::any_of(caller.server.Users(), hasName))
        return ErrorCode::NameAlreadyExists;
    const GENDER formerGender = user.profile.gender();
    user.Edit(edit);
    user.isNew = false;
    if (!user.room)
        return ErrorCode::Success;
    user.room->TouchMember(user.Uid());
    if (user.profile.gender() != formerGender)
        ChangeWaitingList(*user.room, user, formerGender);
    return ErrorCode::Success;
}

void CountLike(RoomServer& server, const User& fan, User& target)
{
    target.profile.set_love_amount(target.profile.love_amount() + 1);
    target.profile.set_popularity(target.profile.popularity() + 1);
    target.Touch();
    if (!fan.room)
        return;
    LikePush push;
    *push.mutable_user_info() = target.Numbers();
    server.Push(*fan.room, Push::Like, push);
}

uint32_t LikeUser(Caller& caller, const LikeReq& request, LikeRsp& reply)
{
    const User& fan = caller.user;
    if (request.uid() != fan.Uid() || request.to_uid() == fan.Uid())
        return Refusal::BadRequest;
    User* target = caller.server.FindUser(request.to_uid());
    if (!target)
        return Refusal::NoSuchUser;
    if (!target->likedBy.insert(fan.Uid()).second)
        return ErrorCode::AlreadyLiked;
    CountLike(caller.server, fan, *target);
    *reply.mutable_user_info() = target->Numbers();
    reply.mutable_user_info()->set_is_liked(true);
    return ErrorCode::Success;
}

uint32_t GetTags(Caller&, const GetUserTagsReq&, GetUserTagsRsp& reply)
{
    for (const char* tag : {"阳光开朗", "安静内向", "热爱运动", "文艺青年", "美食家", "工作狂"})
        reply.add_user_tags(tag);
    for (const char* trend : {"温柔体贴", "幽默风趣", "成熟稳重", "志同道合", "爱笑的人"})
        reply.add_trends(trend);
    for (const char* pastime : {"看电影", "去旅行", "做饭", "爬山", "听音乐会", "逛公园"})
        reply.add_dosomethings(pastime);
    return ErrorCode::Success;
}

uint32_t GetAccount(Caller& caller, const RelaUinUid& request, GetUinSkeyResp& reply)
{
    const User* user = caller.server.FindUser(request.uid());
    if (!user)
        return Refusal::NoSuchUser;
    reply.set_uin(user->account);
    return ErrorCode::Success;
}

uint32_t GetUserProperties(Caller& caller, const BatchGetUserPropertyReq& request,
                           BatchGetUserPropertyRsp& reply)
{
    if (request.uids_size() > mostUsersAtOnce)
        return Refusal::BadRequest;
    // The other type belongs to a love-day ranking, which this server does not have.
    if (request.property_type() != PROPERTY_TYPE_GENERAL)
        return ErrorCode::Success;
    for (const uint64_t uid : request.uids())
        if (const User* user = caller.server.FindUser(uid))
            *reply.add_user_property_list() = user->properties;
    return ErrorCode::Success;
}
} // namespace

ProfileFeature::ProfileFeature(RoomServer& server) : Feature(server)
{
    Answer(Command::GetUserInfo, GetProfiles);
    Answer(Command::EditUserInfo, EditProfile);
    Answer(Command::Like, LikeUser);
    Answer(Command::GetUserTags, GetTags);
    Answer(Command::GetUin, GetAccount);
    Answer(Command::GetProperty, &ProfileFeature::GetProperties);
    Answer(Command::BatchGetUserProperty, GetUserProperties);

    Serve(Web::Get, "/head/*", &ProfileFeature::Show<DrawPortrait>);
    Serve(Web::Get, "/picture/*", &ProfileFeature::Show<DrawPhoto>);
    Serve(Web::Get, "/mv_badge/0/mvbadge*", &ProfileFeature::Show<DrawBadge>);
    Serve(Web::Post, "/upload/picture", &ProfileFeature::Upload);
}

uint32_t ProfileFeature::GetProperties(Caller&, const GetPropertyReq&, GetPropertyRsp& reply)
{
    m_server.Get<MovieFeature>().ListWings(*reply.mutable_property_list());
    reply.MergeFrom(properties);
    return ErrorCode::Success;
}

Web::Reply ProfileFeature::Upload(const Web::Request& request)
{
    const uint64_t uid = QByteArrayView(request.Value("uid")).toULongLong();
    User* const user = m_server.FindUser(uid);
    const Credentials* const credentials = m_server.CredentialsOf(uid);
    const bool isSigned = user && credentials && credentials->pictureSignature == request.Value("user_sig");
    const bool isPhoto = request.Value("type") == "2";
    const bool mayUpload = isSigned && !(isPhoto && user->profile.photos_size() >= mostPhotos);
    const std::string key = mayUpload ? m_gallery.Add(request.Value("image")) : "";
    if (key.empty())
        return Web::Json({{"errCode", 1}, {"srvCode", 0}});

    // A photo goes into the album at once. A head picture is used when the next edit of the profile names its
    // key.
    if (isPhoto)
        user->AddPhoto(key);
    return Web::Json({{"errCode", 0}, {"srvCode", 0}, {"data", QJsonObject{{"fileId", key.c_str()}}}});
}

void ProfileFeature::PreparePerson(Crowd& crowd, User& user)
{
    for (uint32_t badge = 1; badge <= badgeKinds; ++badge)
        if (crowd.Roll(8) == 0)
            Decorate(crowd, user, badge);
}

void ProfileFeature::PrepareRoom(Crowd&) { *properties.mutable_badge_items() = InventBadges().badge_items(); }

// Deals the `peculiarities` out to the guests whom the user meets first.
void ProfileFeature::PrepareUser(User&)
{
    Crowd& crowd = *m_server.FindRoomByShowNo(Demo::mainRoom)->crowd;
    const std::vector<User*> guests = crowd.Guests();
    for (size_t index = 0; index < std::size(peculiarities) && !guests.empty(); ++index)
    {
        User& guest = *guests[index % guests.size()];
        peculiarities[index](crowd, guest);
        guest.Touch();
        crowd.room.TouchMember(guest.Uid());
    }
}

// Of simulated fans only the number is kept: nobody asks who they are, and in an evening they are thousands.
void ProfileFeature::Play(Crowd& crowd)
{
    if (!crowd.Happens(Rhythm::like))
        return;
    const User* const fan = crowd.Somebody();
    User* const target = crowd.Somebody();
    if (fan != target && !crowd.room.SeatOf(target->Uid()))
        CountLike(m_server, *fan, *target);
}
} // namespace Server
