#pragma once

#include "Server/Feature.h"
#include "Server/RoomChat.h"

namespace Server
{
// The room's chat: whatever somebody says goes to everybody in the room, and whoever enters gets the last
// lines. Where there is a crowd, its host greets newcomers and mutes those who advertise.
class ChatFeature final : public Feature
{
public:
    explicit ChatFeature(RoomServer& server);

    // A line of a simulated person, who says nothing while silenced or out of the room. "{4}" is face 4. What
    // clients would not show whole is said in several lines.
    void Say(User& user, std::string_view line);
    // Shows a text of the server to this user alone.
    void Prompt(const User& user, const std::string& text);
    // Shows the couple in the chat, in a line with pictures made from Resources/Web/Chat/Couple.json.
    void AnnounceCouple(const Room& room, const User& man, const User& woman);

    void OnEnter(Room& room, User& user) override;
    void OnCouple(Room& room, User& man, User& woman) override;
    void Play(Crowd& crowd) override;

private:
    struct Talk
    {
        std::deque<RoomChat::Message> lastLines;
        size_t turns = 0;                     // of small talk
        std::vector<std::string_view> unsaid; // small talk that is still to come in this round
    };

    uint32_t Carry(User& user, RoomChat::Message message);
    void Mute(Crowd& crowd, User& user);
    void Greet(Crowd& crowd, User& user);
    User* FindTalker(Crowd& crowd);
    std::string_view DrawSmallTalk(Crowd& crowd);

    std::map<uint32_t, Talk> m_talks;
};
} // namespace Server
