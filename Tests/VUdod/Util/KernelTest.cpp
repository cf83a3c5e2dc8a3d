#include "VUdod/Base/Util/Kernel.h"

#include "Tests/Fixtures/HostTest.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoomMgr.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/Module.h"

using namespace ZRUtil::Kernel;

namespace
{
class RoomRoleTest : public HostTest
{
protected:
    RoomRoleTest() : HostTest(DllGetClassObject) { server.behind = &roomServer; }
};
} // namespace

TEST_F(RoomRoleTest, ThePlaceInTheRoomGoesBeforeTheRole)
{
    constexpr uint64_t self = 1001;
    auto& user = roomServer.AddUser(self, "Self", mavu::love::GENDER_MALE);
    auto& place = roomServer.AddRoom({.id = 10888, .showNo = 888, .name = "Room"});
    place.SetRole(user, mavu::love::USER_TYPE_OWNER);
    const auto room = GetRoomByShowNo(888);
    EXPECT_EQ(GetSelfRoomRole(room), ZRUserRole::Visitor);
    room->Enter(0, 0, 0);
    Clock::Advance(10);

    EXPECT_EQ(GetSelfRoomRole(room), ZRUserRole::RoleHolder);
    EXPECT_EQ(GetUserRoomRole(self, room), ZRUserRole::Visitor) << "only super administrators count here";
    const std::pair<std::function<void()>, ZRUserRole> places[] = {
        {[&] { place.Wait(self, 0); }, ZRUserRole::Waiting},
        {[&] { place.Sit(self, 0); }, ZRUserRole::Host},
        {[&] { place.Sit(self, 1); }, ZRUserRole::Vip},
    };
    for (const auto& [go, role] : places)
    {
        go();
        Clock::Advance(10);
        EXPECT_EQ(GetSelfRoomRole(room), role);
        EXPECT_EQ(GetUserRoomRole(self, room), role);
        EXPECT_EQ(bool(FindSeatOfUser(room->GetDatingList(), GetSelfUser())), role == ZRUserRole::Vip);
    }
    EXPECT_FALSE(FindSeatOfUser(room->GetDatingList(), nullptr)) << "an empty seat is nobody's";
    EXPECT_EQ(GetSelfRoomRole(nullptr), ZRUserRole::Visitor);
}
