#include "Server/Features/Chat/ChatFeature.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/Text.h"
#include "Server/Rights.h"
#include "VUdod_old/Protocol/AnimationType.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>
#include <ranges>

using namespace mavu::love;
using Util::Convert::WSFromUtf8;

namespace Server
{
namespace
{
constexpr size_t keptLines = 12;
constexpr std::u16string_view forbiddenWord = u"广告";

// Faces 1, 4, 21, 31, 36, 41 and 52 move.
constexpr std::string_view smallTalk[] = {"大家晚上好{41}",
                                          "今晚人真多呀",
                                          "主持人声音好好听{11}",
                                          "支持一下！{37}{37}",
                                          "哈哈哈哈{1}",
                                          "期待今晚的牵手💕",
                                          "下班了，来看看大家",
                                          "有同城的朋友吗？",
                                          "这期嘉宾颜值好高{10}",
                                          "加油加油{35}",
                                          "刚做完饭，边吃边看{62}",
                                          "缘分要靠自己争取{4}",
                                          "外面下雨了，在这里真温暖{59}",
                                          "祝大家都能找到对的人{53}",
                                          "{34}前排围观",
                                          "说得真好{36}{36}{36}",
                                          "有点心动了{52}",
                                          "第一次来，请多关照{6}",
                                          "排队的人好多，什么时候轮到我{21}",
                                          "选择困难症犯了{31}",
                                          "喜欢就大胆说出来呀",
                                          "周末有人一起去爬山吗{76}",
                                          "我猜这一轮能成两对",
                                          "泡好奶茶等结果{58}",
                                          "笑起来真好看{3}",
                                          "异地也没关系，真心最重要",
                                          "会做饭的太加分了{33}",
                                          "家里有猫的举个手{80}"};
constexpr std::string_view cheers[] = {"恭喜恭喜！{36}", "太甜了吧{52}", "要幸福哦{65}", "好浪漫{54}",
                                       "羡慕了{18}"};

// --- Who is worth hearing

using Mark = bool (*)(const Room& room, const User& user);

template <USER_TYPE role>
bool Holds(const Room& room, const User& user)
{
    return room.Role(user.Uid()) == role;
}

template <bool isLit>
bool IsPeer(const Room&, const User& user)
{
    const auto& peerage = user.profile.user_privilege().user_privilege();
    return peerage.privilege_level() && bool(peerage.privilege_time_effective()) == isLit;
}

constexpr Mark marks[] = {Holds<USER_TYPE_OWNER>,
                          [](const Room& room, const User& user) { return room.IsGuest(user.Uid()); },
                          Holds<USER_TYPE_ROOM_MANAGER>,
                          IsPeer<false>,
                          Holds<USER_TYPE_ROOM_CONTROLLER>,
                          [](const Room&, const User& user) { return user.wealthRank > 0; },
                          Holds<USER_TYPE_SUPER_ADMIN>,
                          [](const Room&, const User& user) { return user.properties.has_badge_list(); },
                          IsPeer<true>};

// --- Long lines

// As much of the text as fits. A text that does not fit whole is cut at a comma.
std::u16string_view FirstPart(std::u16string_view text, size_t room)
{
    const std::u16string_view fitting = Util::Text::CutAtCluster(text, room);
    const size_t comma = fitting.rfind(u'，');
    return fitting.size() < text.size() && comma != text.npos ? fitting.substr(0, comma + 1) : fitting;
}

// Cuts the line to what clients show, and returns the rest as another line of the same sender.
std::optional<RoomChat::Message> CutOffRest(RoomChat::Message& line)
{
    size_t room = RoomChat::shownUnits;
    for (auto element = line.elements.begin() + 1; element != line.elements.end(); ++element)
    {
        if (const size_t units = std::max<size_t>(element->text.size(), 1); units <= room)
        {
            room -= units;
            continue;
        }
        RoomChat::Message rest{line.roomId, line.sender, {line.elements.front()}};
        rest.elements.insert(rest.elements.end(), element, line.elements.end());
        const size_t kept = FirstPart(element->text, room).size();
        rest.elements[1].text.erase(0, kept);
        element->text.resize(kept);
        // A last comma could be all that stands on the message's second line.
        if (element->text.ends_with(u'，'))
            element->text.pop_back();
        line.elements.erase(element + !element->text.empty(), line.elements.end());
        return line.elements.size() > 1 ? std::optional(rest) : std::nullopt;
    }
    return std::nullopt;
}

bool Advertises(const RoomChat::Message& message)
{
    return std::ranges::any_of(message.elements, [](const RoomChat::Element& element)
                               { return element.text.find(forbiddenWord) != element.text.npos; });
}
} // namespace

ChatFeature::ChatFeature(RoomServer& server) : Feature(server)
{
    // Chat messages have a form of their own.
    server.AddHandler(RoomChat::Say,
                      [this](Caller& caller, const IKZBuffer& body, ComPtr<IKZBuffer>&)
                      {
                          auto message = RoomChat::Read(body);
                          return message ? Carry(caller.user, std::move(*message)) : Refusal::BadRequest;
                      });
}

// --- Lines

uint32_t ChatFeature::Carry(User& user, RoomChat::Message message)
{
    Room* const room = user.room;
    if (!room || room->Id() != message.roomId)
        return Refusal::NotInRoom;
    if (room->IsSilenced(user.Uid()))
        return ErrorCode::ChatMuted;
    message.sender = user.Uid();
    m_server.Push(*room, RoomChat::Said, RoomChat::Write(message));

    auto& lastLines = m_talks[room->Id()].lastLines;
    lastLines.push_back(message);
    if (lastLines.size() > keptLines)
        lastLines.pop_front();
    if (room->crowd && Advertises(message))
        Mute(*room->crowd, user);
    return ErrorCode::Success;
}

void ChatFeature::Say(User& user, std::string_view line)
{
    if (!user.room)
        return;
    std::optional rest =
        RoomChat::Line(user.room->Id(), user.Uid(), WSFromUtf8(user.profile.name()), WSFromUtf8(line));
    while (rest)
    {
        RoomChat::Message part = std::move(*rest);
        rest = CutOffRest(part);
        Carry(user, std::move(part));
    }
}

void ChatFeature::Prompt(const User& user, const std::string& text)
{
    ChatPromptPush push;
    push.set_text(text);
    m_server.Push(user, Push::ChatPrompt, push);
}

void ChatFeature::AnnounceCouple(const Room& room, const User& man, const User& woman)
{
    const auto name = [](const User& user) { return QString::fromStdString(user.profile.name()); };
    const auto head = [this](const User& user)
    { return QString::fromStdString(m_server.web.Url("/head/" + user.profile.avatar() + "/80")); };
    QJsonObject description =
        QJsonDocument::fromJson(QByteArray::fromStdString(Web::File("Chat/Couple.json").body)).object();
    description["content"] = QJsonArray{name(woman), name(man), head(woman), head(man)};
    AnimationPush push;
    push.set_type(AnimationType::ChatLine);
    push.set_content(QJsonDocument(description).toJson(QJsonDocument::Compact).toStdString());
    m_server.Push(room, Push::Animation, push);
}

// The last lines are sent even when there are none: the client may still hold those of the room before.
void ChatFeature::OnEnter(Room& room, User& user)
{
    if (room.crowd && room.crowd->IsOwn(user.Uid()))
        return;
    m_server.Push(user, RoomChat::Earlier, RoomChat::WriteAll(m_talks[room.Id()].lastLines));
    if (room.crowd)
        Greet(*room.crowd, user);
}

// --- The demo

void ChatFeature::Greet(Crowd& crowd, User& user)
{
    const Room& room = crowd.room;
    crowd.After(Rhythm::chatWelcome,
                [this, &room, &user]
                {
                    if (user.room == &room)
                        Prompt(user, "欢迎来到“" + room.Name() + "”，请不要发广告");
                });
    crowd.After(Rhythm::chatHint,
                [this, &room, &user]
                {
                    FavaorPush push;
                    push.set_value_1(1);
                    push.set_uid(user.Uid());
                    push.set_text("喜欢这里就收藏房间吧，下次更好找");
                    if (user.room == &room)
                        m_server.Push(user, Push::FavorRoom, push);
                });
}

void ChatFeature::Mute(Crowd& crowd, User& user)
{
    // The simulated host may not silence the owner, and nobody at all while somebody else leads.
    if (CheckRight({{m_server, crowd.Host()}, crowd.room}, Right::Silence, user.Uid()))
        return;
    crowd.room.Silence(user.Uid(), Rhythm::muting * 1000);
    Say(crowd.Host(), "这里只聊缘分哦，先安静一会儿吧{17}");
    Prompt(user, "你已被主持人禁言" + std::to_string(Rhythm::muting) + "秒");
}

void ChatFeature::OnCouple(Room& room, User& man, User& woman)
{
    Crowd* const crowd = room.crowd;
    if (!crowd)
        return;
    crowd->After(Rhythm::cheerAfterCouple,
                 [this, crowd, &man, &woman]
                 {
                     AnnounceCouple(crowd->room, man, woman);
                     if (User* const user = crowd->Somebody())
                         Say(*user, crowd->Pick(cheers));
                 });
}

// Every other line is said by somebody who has the next of the `marks`, so that a user soon sees all of them.
User* ChatFeature::FindTalker(Crowd& crowd)
{
    constexpr size_t mostLookedAt = 100;
    const size_t turn = m_talks[crowd.room.Id()].turns++;
    const Mark mark = marks[turn / 2 % std::size(marks)];
    std::vector<User*> bearers;
    for (User* const user : crowd.There() | std::views::take(turn % 2 ? 0 : mostLookedAt))
        if (mark(crowd.room, *user))
            bearers.push_back(user);
    return bearers.empty() ? crowd.Somebody() : crowd.Pick(bearers);
}

// Draws a sentence as from a deck of cards, so that people do not echo each other.
std::string_view ChatFeature::DrawSmallTalk(Crowd& crowd)
{
    auto& unsaid = m_talks[crowd.room.Id()].unsaid;
    if (unsaid.empty())
        unsaid.assign(std::begin(smallTalk), std::end(smallTalk));
    const std::string_view line = crowd.Pick(unsaid);
    std::erase(unsaid, line);
    return line;
}

void ChatFeature::Play(Crowd& crowd)
{
    if (User* const user = crowd.Happens(Rhythm::smallTalk) ? FindTalker(crowd) : nullptr)
        Say(*user, DrawSmallTalk(crowd));
}
} // namespace Server
