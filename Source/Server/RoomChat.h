#pragma once

#include "Platform/Core/Data.h"

#include <deque>
#include <optional>

// The room's chat. Its messages use the connection of requests and pushes, with numbers and a format of their
// own.
namespace RoomChat
{
// A request of a user who is in the room: the answer is a code alone.
inline constexpr uint32_t Say = 900001;
// A push to everybody in the room, the sender included.
inline constexpr uint32_t Said = 900002;
// A push to whoever enters: the last lines.
inline constexpr uint32_t Earlier = 900003;

// Clients show so many UTF-16 units of a message's texts; a face counts as one.
inline constexpr size_t shownUnits = 30;

struct Element
{
    enum Type : int32_t
    {
        Text = 0,
        Face = 6,
        Custom = 100
    };

    int32_t type;
    std::u16string text;
    int32_t face = 0;
    std::string tag;
    std::string data;

    bool operator==(const Element&) const = default;
};

struct Message
{
    uint64_t roomId;
    uint64_t sender; // set by the server
    std::vector<Element> elements;
    int32_t kind = 0; // 1: clients do not show it in the chat
};

// A line in which "{4}" stands for face 4. Clients show only messages that start with the sender's nickname,
// as this one does.
Message Line(uint64_t roomId, uint64_t sender, std::u16string_view nick, std::u16string_view text);

ComPtr<IKZBuffer> Write(const Message& message);
std::optional<Message> Read(const IKZBuffer& body);
ComPtr<IKZBuffer> WriteAll(const std::deque<Message>& messages);
std::vector<Message> ReadAll(const IKZBuffer& body);
} // namespace RoomChat
