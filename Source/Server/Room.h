#pragma once

#include "Platform/Core/Data.h"
#include "Server/MemberList.h"
#include "Server/User.h"
#include "VUdod_old/Protocol/push.pb.h"

#include <map>
#include <optional>
#include <set>
#include <unordered_map>

namespace Server
{
constexpr mavu::love::DATING_STAGE NextStage(mavu::love::DATING_STAGE stage)
{
    return stage == mavu::love::STAGE_RESULT ? mavu::love::STAGE_INTRO : mavu::love::DATING_STAGE(stage + 1);
}

ComPtr<IKZBuffer> ToBuffer(const google::protobuf::MessageLite& message);

class Crowd;

// A room on the server: people, roles, seats, waiting lists, stage. The state is held in the records that
// clients get, and every change keeps it consistent: a user who sits or waits is in the room, and in one
// place only. The commands check who may change what.
class Room
{
public:
    struct Plan
    {
        uint32_t id;
        uint32_t showNo; // the number that users type in
        std::string name;
        int32_t seatsPerRow = 4;
        bool womenFirst = false; // their row has the seats from 1 on
    };

    struct Listener
    {
        // Called for the first change after each TakeNews.
        virtual void OnChange(Room& room) = 0;
        virtual void OnStandUp(Room& room, User& user) = 0;
        virtual void OnStage(Room& room) = 0;

    protected:
        ~Listener() = default;
    };

    Room(const Plan& plan, Listener& listener);
    Room(const Room&) = delete;
    Room& operator=(const Room&) = delete;

    uint32_t Id() const { return m_plan.id; }
    uint32_t ShowNo() const { return m_plan.showNo; }
    const std::string& Name() const { return m_plan.name; }

    // The simulated people of the room, if it has any.
    Crowd* crowd = nullptr;

    // People
    void Enter(User& user);
    void Leave(User& user);
    bool Has(uint64_t uid) const { return m_members.contains(uid); }
    size_t Count() const { return m_members.size(); }
    const MemberList& List() const { return m_list; }
    uint32_t MemberSeq() const { return m_memberSeq; }
    mavu::love::USER_TYPE Role(uint64_t uid) const;
    void SetRole(User& user, mavu::love::USER_TYPE role);
    void SetWealthRank(User& user, uint32_t rank);
    mavu::love::MemberInfo Record(const User& user) const;
    // Call this when a member's record has changed, so that the others hear of it.
    void TouchMember(uint64_t uid);

    // Seats: number 0 is the host's; the two rows follow.
    const mavu::love::EssentialDatingInfo& Dating() const { return m_dating; }
    mavu::love::DATING_STAGE Stage() const { return m_dating.dating_stage(); }
    uint64_t Host() const { return m_dating.vip_users(0).uid(); }
    const mavu::love::VipUser* SeatOf(uint64_t uid) const;
    bool IsGuest(uint64_t uid) const;
    const mavu::love::VipUser* FreeSeat(mavu::love::GENDER gender) const;
    // A member takes the seat from wherever he or she is; whoever sat there stands up. False for people who
    // are not in the room, and for seats that do not exist.
    bool Sit(uint64_t uid, int32_t seatNo);
    void StandUp(uint64_t uid);
    void SetVoice(uint64_t uid, bool on);
    void SetLover(uint64_t uid, uint64_t lover);
    void SetLevel(uint64_t uid, uint32_t level);
    // With SWF_ID_B, a couple of this guest gets a movie.
    void SetSwfId(uint64_t uid, mavu::love::SWF_ID id);
    using Givers = google::protobuf::RepeatedPtrField<mavu::love::ContributionInfo>;
    void SetGivers(mavu::love::SEAT_TYPE row, Givers givers);
    // The stages before the choosing clear all choices.
    void SetStage(mavu::love::DATING_STAGE stage);
    // Whether the big screen shows the date or the truth game.
    void SetGameModel(mavu::love::DATING_GAME_MODEL model);

    // Waiting lists, one for each gender
    const mavu::love::WaitingInfo& Waiting() const { return m_waiting; }
    const auto& Waiting(mavu::love::GENDER gender) const
    {
        return gender == mavu::love::GENDER_MALE ? m_waiting.male_users() : m_waiting.female_users();
    }
    bool IsWaiting(uint64_t uid) const;
    // False for people who are not in the room, sit, or are neither man nor woman.
    bool Wait(uint64_t uid, uint32_t micFlag);
    void StopWaiting(uint64_t uid);

    // Removed people stay out for a while; silenced ones cannot chat for a while.
    static constexpr uint64_t banTime = 600'000; // milliseconds
    void Ban(uint64_t uid);
    void Silence(uint64_t uid, uint64_t time = banTime);
    bool IsBanned(uint64_t uid) const;
    bool IsSilenced(uint64_t uid) const;

    // The changes since the last call, as pushes for everybody in the room, in the order to be sent.
    struct News
    {
        uint32_t push;
        ComPtr<IKZBuffer> body;
    };
    std::vector<News> TakeNews();

private:
    struct Member
    {
        User* user;
        MemberList::Place place;
        std::optional<uint32_t> toldFlags; // the role flags that the others know; nothing for newcomers
    };

    void Changed();
    void DatingChanged();
    void WaitingChanged(mavu::love::GENDER gender);
    uint32_t RoleFlags(const User& user) const;
    mavu::love::VipUser* FindSeat(uint64_t uid);
    void Clear(mavu::love::VipUser& seat);
    mavu::love::MemberInfoListPush TakeMemberChanges();

    const Plan m_plan;
    Listener& m_listener;

    std::unordered_map<uint64_t, Member> m_members;
    MemberList m_list;
    uint64_t m_entries = 0;
    uint32_t m_memberSeq;
    std::unordered_map<uint64_t, mavu::love::USER_TYPE> m_roles;
    std::unordered_map<uint64_t, uint64_t> m_bannedUntil; // milliseconds of the clock
    std::unordered_map<uint64_t, uint64_t> m_silencedUntil;

    mavu::love::EssentialDatingInfo m_dating;
    mavu::love::WaitingInfo m_waiting;

    // What has changed since the people in the room were last told.
    bool m_isAllTold = true;
    bool m_isDatingTold = true;
    bool m_isWaitingTold = true;
    std::set<uint64_t> m_changedMembers;
    std::map<uint64_t, uint32_t> m_leavers; // with the role flags that the others know
};
} // namespace Server
