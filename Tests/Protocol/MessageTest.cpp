#include "Tests/Protocol/Schemas.h"
#include "VUdod_old/Protocol/Messages.h"
#include "VUdod_old/Protocol/common_types.pb.h"
#include "VUdod_old/Protocol/common_user.pb.h"
#include "VUdod_old/Protocol/favor.pb.h"
#include "VUdod_old/Protocol/msginfo.pb.h"
#include "VUdod_old/Protocol/room.pb.h"

#include <google/protobuf/dynamic_message.h>
#include <gtest/gtest.h>

using namespace google::protobuf;
using namespace mavu::love;

namespace
{
class MessageTest : public testing::Test
{
protected:
    static bool Read(MessageLite& message, std::string_view hex)
    {
        const auto bytes = FromHex(hex);
        return ParseMessage(message, bytes.data(), bytes.size());
    }

private:
    LogSilencer m_silence; // the library reports what the tests break on purpose
};
} // namespace

TEST_F(MessageTest, IsWrittenByteForByte)
{
    const struct
    {
        const char *type, *text, *hex;
    } cases[] = {
        {"lumabox.user.InitUserInfoReq", "uin: 5 uid: 7", "08 05 10 07"},
        {"lumabox.user.InitUserInfoVQReq", "uin: 5 uid: 7", "08 07 10 05"},
        {"lumabox.user.InitUserInfoRsp", "", ""},
        {"lumabox.user.DelPhotoRsp", "photo_url: 'a'", "1A 01 61"},
        {"lumabox.user.SetPhotoRsp", "photo_url: 'a'", "1A 01 61"},
        {"lumabox.user.LoginCheckRsp", "uin: -1", "18 FF FF FF FF FF FF FF FF FF 01"},
        {"lumabox.gift.GetBalanceReq", "", ""},
        {"lumabox.gift.GetBalanceReq", "pay_flag: 0", "08 00"},
        {"lumabox.gift.CleanLoveRankReq", "room_id: 4294967296", "10 80 80 80 80 10"},
        {"corvane.im.bj.BatchGetUserFlickInfoReq", "id_type: 1 type: 0", "08 01 18 00"},
        {"corvane.im.bj.BatchGetUserFlickInfoReq", "id_type: 1 user_id_list: 123456789 type: 1",
         "08 01 10 95 9A EF 3A 18 01"},
        {"tuku_data_report.ReportValue", "", ""},
        {"tuku_data_report.ReportValue", "double_value: 1.5", "29 00 00 00 00 00 00 F8 3F"},
        {"tuku_data_report.ReportData", "uin: '10001'", "12 05 31 30 30 30 31"},
        {"lumabox.Album", "id: 1 photo_url: 'a'", "0A 01 61 10 01"},
        {"mavu.love.GetRoomInfoReq", "room_ids: 5 room_ids: 6", "08 05 08 06"},
        {"mavu.love.UserInfo", "seq: 0 uid: 7 value_501: 1", "08 00 10 07 A8 1F 01"},
    };
    for (const auto& [type, text, hex] : cases)
    {
        EXPECT_EQ(ToHex(Write(type, text)), hex) << type << " " << text;

        const auto message = NewMessage(type);
        EXPECT_TRUE(Read(*message, hex)) << type << " " << text;
        EXPECT_EQ(ToHex(message->SerializePartialAsString()), hex) << type << " " << text;
    }
}

TEST_F(MessageTest, IsReadOnlyWithAllRequiredFields)
{
    const struct
    {
        const char *type, *text;
        bool whole;
    } cases[] = {
        {"mavu.love.EnterRoomRsp", "user_info {} room_info {} dating_info { seq: 1 }", true},
        {"mavu.love.EnterRoomRsp", "user_info {} room_info {} dating_info {}", false},
        {"mavu.love.EnterRoomRsp", "user_info {} room_info {}", false},
        {"mavu.love.EditHostRsp", "", false},
        {"mavu.love.EditVipRsp", "", true},
        {"mavu.love.EditVipRsp", "waiting_info { male_seq: 1 female_seq: 1 male_users {} }", false},
        {"mavu.love.GetRoomMemberInfoRsp", "member_info_list { uid: 1 role_flags: 0 }", false},
        {"mavu.love.GetRoomMemberInfoRsp", "member_info_list { uid: 1 role_flags: 0 week_wealth_rank: 0 }",
         true},
        {"mavu.love.GetPropertyRsp", "", true},
        {"lumabox.MemberInfo", "uid: 1", true},
        {"lumabox.MemberInfo", "uid: 1 nobility {}", false},
        {"lumabox.gift.PushReq", "send_gift_req { room_id: 1 }", false},
    };
    for (const auto& [type, text, whole] : cases)
    {
        const auto bytes = Write(type, text);
        EXPECT_EQ(ParseMessage(*NewMessage(type), bytes.data(), bytes.size()), whole) << type << " " << text;
    }
}

// The requests about favourite rooms leave out a required field, and are read back all the same.
TEST_F(MessageTest, KeepsWhatWasReadWhenItIsIncomplete)
{
    FavorRoomReq request;
    EXPECT_FALSE(Read(request, "08 05 10 07"));
    EXPECT_EQ(request.room_id(), 7u);
}

TEST_F(MessageTest, IsRefusedWhenItIsBroken)
{
    const struct
    {
        const char *hex, *what;
    } cases[] = {
        {"20", "a number is missing"},
        {"20 FF FF FF FF FF FF FF FF FF FF 01", "a number has more than ten bytes"},
        {"0A 05 61", "a text is longer than the message"},
        {"0A FF FF FF FF 0F 61", "a text has a negative length"},
        {"0C", "a group ends that has not begun"},
        {"0F 00", "there is no such wire type"},
        {"00 00", "there is no field 0"},
    };
    for (const auto& [hex, what] : cases)
    {
        EssentialRoomInfo room;
        EXPECT_FALSE(Read(room, hex)) << what;
    }
}

TEST_F(MessageTest, TakesNoHarmFromFieldsItDoesNotKnow)
{
    EssentialRoomInfo room;
    EXPECT_TRUE(Read(room, "7A 01 61 0D 01 02 03 04 20 05")); // field 15, field 1 as a number, show_no
    EXPECT_EQ(room.show_no(), 5u);
    EXPECT_FALSE(room.has_name());

    lumabox::user::DelPhotoRsp photos;
    EXPECT_TRUE(Read(photos, "0A 01 61"));
    EXPECT_EQ(photos.photo_url_size(), 0);
    EXPECT_EQ(ToHex(photos.SerializeAsString()), "0A 01 61");
}

TEST_F(MessageTest, TakesNoHarmFromBrokenUtf8)
{
    EssentialRoomInfo room;
    EXPECT_TRUE(Read(room, "0A 03 61 FF C0 20 05"));
    EXPECT_EQ(room.name(), "a\xFF\xC0");
    EXPECT_EQ(room.show_no(), 5u);

    lumabox::MsgData data;
    EXPECT_TRUE(Read(data, "0A 02 FF C0"));
    EXPECT_EQ(data.msg_name(), "\xFF\xC0");
}

TEST_F(MessageTest, ReadsPackedListsToo)
{
    GetRoomInfoReq request;
    EXPECT_TRUE(Read(request, "0A 02 05 06 08 07"));
    EXPECT_EQ(ToHex(request.SerializeAsString()), "08 05 08 06 08 07");
}

TEST_F(MessageTest, TreatsValuesOutsideAnEnumAsAbsent)
{
    const struct
    {
        const char *type, *hex;
        bool whole; // false where the field is required
    } cases[] = {
        {"mavu.love.SetDatingStageReq", "08 05 10 03", true},
        {"mavu.love.SetDatingStageReq", "08 05 10 04", false},
        {"mavu.love.GetActRankInfoReq", "08 CA 01", true},
        {"mavu.love.GetActRankInfoReq", "08 C9 01", false},
        {"mavu.love.GetActRankInfoReq", "08 FF FF FF FF FF FF FF FF FF 01", false},
        {"lumabox.NobilitySimpleInfo", "08 16 10 05", true},
        {"lumabox.NobilitySimpleInfo", "08 17 10 05", false},
    };
    for (const auto& [type, hex, whole] : cases)
        EXPECT_EQ(Read(*NewMessage(type), hex), whole) << type << " " << hex;

    corvane::im::bj::MsgInfo info;
    EXPECT_TRUE(Read(info, "10 03"));
    EXPECT_FALSE(info.has_type());
    EXPECT_EQ(info.type(), corvane::im::bj::MSG_INFO_TYPE_1);

    lumabox::VipUser user;
    EXPECT_TRUE(Read(user, "08 07 10 05"));
    EXPECT_FALSE(user.has_seat_type());
    EXPECT_EQ(ToHex(user.SerializeAsString()), "10 05 08 07"); // kept for others who know it
}

TEST_F(MessageTest, IsRefusedAbove64MiBBeforeItIsRead)
{
    constexpr size_t limit = 64 << 20;
    auto bytes = FromHex("1A FB FF FF 1F"); // the field data, as long as the rest
    bytes.resize(limit);
    lumabox::user::CommonRoomPushReq message;
    EXPECT_TRUE(ParseMessage(message, bytes.data(), bytes.size()));

    bytes += FromHex("08 05");
    EXPECT_FALSE(ParseMessage(message, bytes.data(), bytes.size()));
    EXPECT_EQ(message.ByteSizeLong(), 0u);
}

TEST_F(MessageTest, CannotBeMergedIntoItself)
{
    UserInfo lite;
    EXPECT_THROW(lite.MergeFrom(lite), FatalException);
    lumabox::CarInfo full;
    EXPECT_THROW(full.MergeFrom(full), FatalException);
}

// A profile with all its records, each with a field that the schema does not have.
TEST_F(MessageTest, ProfileLosesUnknownFieldsAtAllLevels)
{
    DynamicMessageFactory factory;
    auto fill = [](auto& fill, Message& message, bool withUnknown) -> void
    {
        const auto* reflection = message.GetReflection();
        if (withUnknown)
            reflection->MutableUnknownFields(&message)->AddVarint(9999, 1);
        const auto* type = message.GetDescriptor();
        for (int i = 0; i < type->field_count(); ++i)
            if (type->field(i)->message_type())
                fill(fill, *reflection->MutableMessage(&message, type->field(i)), withUnknown);
    };
    auto write = [&](bool withUnknown)
    {
        std::unique_ptr<Message> message(factory.GetPrototype(FindType("mavu.love.UserInfo"))->New());
        fill(fill, *message, withUnknown);
        return message->SerializePartialAsString();
    };

    UserInfo info;
    ASSERT_TRUE(info.ParsePartialFromString(write(true)));
    ASSERT_EQ(ToHex(info.SerializePartialAsString()), ToHex(write(true)));
    DropUnknownFields(info);
    EXPECT_EQ(ToHex(info.SerializePartialAsString()), ToHex(write(false)));
}
