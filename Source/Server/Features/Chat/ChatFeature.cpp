#include "Server/Features/Chat/ChatFeature.h"

#include "Platform/Core/Text.h"
#include "Server/RoomChat.h"

namespace Server
{
namespace
{
constexpr std::string_view smallTalk[] = {
    "大家晚上好",         "今晚人真多呀",       "主持人声音好好听",         "支持一下！",          "哈哈哈哈",
    "期待今晚的牵手",     "下班了，来看看大家", "有同城的朋友吗？",         "这期嘉宾颜值好高",    "加油加油",
    "刚做完饭，边吃边看", "缘分要靠自己争取",   "外面下雨了，在这里真温暖", "祝大家都能找到对的人"};
constexpr std::string_view cheers[] = {"恭喜恭喜！", "太甜了吧", "要幸福哦", "好浪漫", "羡慕了"};

uint32_t Carry(Caller& caller, RoomChat::Message message)
{
    const Room* room = caller.user.room;
    if (!room || room->Id() != message.roomId)
        return Refusal::NotInRoom;
    if (room->IsSilenced(caller.user.Uid()))
        return ErrorCode::ChatMuted;
    message.sender = caller.user.Uid();
    caller.server.Push(*room, RoomChat::Said, RoomChat::Write(message));
    return ErrorCode::Success;
}

// Chat messages have a form of their own.
uint32_t ReadAndCarry(Caller& caller, const IKZBuffer& body, ComPtr<IKZBuffer>&)
{
    const auto message = RoomChat::Read(body);
    return message ? Carry(caller, *message) : Refusal::BadRequest;
}
} // namespace

ChatFeature::ChatFeature(RoomServer& server) : Feature(server)
{
    server.AddHandler(RoomChat::Say, ReadAndCarry);
}

void ChatFeature::Say(User& user, std::string_view line)
{
    Caller speaker{m_server, user};
    if (user.room)
        Carry(speaker,
              RoomChat::Line(user.room->Id(), user.Uid(), Util::Convert::WSFromUtf8(user.profile.name()),
                             Util::Convert::WSFromUtf8(line)));
}

void ChatFeature::OnCouple(Room& room, User&, User&)
{
    if (Crowd* const crowd = room.crowd)
        crowd->After(Rhythm::cheerAfterCouple,
                     [this, crowd]
                     {
                         if (User* const user = crowd->Somebody())
                             Say(*user, crowd->Pick(cheers));
                     });
}

void ChatFeature::Play(Crowd& crowd)
{
    if (User* const user = crowd.Somebody(); user && crowd.Happens(Rhythm::smallTalk))
        Say(*user, crowd.Pick(smallTalk));
}
} // namespace Server
