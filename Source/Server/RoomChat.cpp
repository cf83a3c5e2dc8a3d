#include "Server/RoomChat.h"

#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/msginfo.pb.h"

#include <QCborArray>
#include <QCborMap>

namespace RoomChat
{
namespace
{
enum Key
{
    RoomId,
    Sender,
    Elements,
    Type,
    Text,
    Face,
    Tag,
    Data,
    Kind
};

QByteArray Bytes(std::string_view text) { return {text.data(), qsizetype(text.size())}; }

QCborValue ToCbor(const Message& message)
{
    QCborArray elements;
    for (const Element& element : message.elements)
        elements.append(QCborMap{{Type, element.type},
                                 {Text, QStringView(element.text).toString()},
                                 {Face, element.face},
                                 {Tag, Bytes(element.tag)},
                                 {Data, Bytes(element.data)}});
    return QCborMap{{RoomId, qint64(message.roomId)},
                    {Sender, qint64(message.sender)},
                    {Elements, elements},
                    {Kind, message.kind}};
}

Message FromCbor(const QCborValue& read)
{
    Message message{.roomId = uint64_t(read[RoomId].toInteger()),
                    .sender = uint64_t(read[Sender].toInteger()),
                    .elements = {},
                    .kind = int32_t(read[Kind].toInteger())};
    for (const QCborValue element : read[Elements].toArray())
        message.elements.push_back({.type = int32_t(element[Type].toInteger()),
                                    .text = element[Text].toString().toStdU16String(),
                                    .face = int32_t(element[Face].toInteger()),
                                    .tag = element[Tag].toByteArray().toStdString(),
                                    .data = element[Data].toByteArray().toStdString()});
    return message;
}

ComPtr<IKZBuffer> Pack(const QCborValue& value) { return Make<IKZBuffer>(value.toCbor().toStdString()); }
QCborValue Unpack(const IKZBuffer& body) { return QCborValue::fromCbor(Bytes(body.Bytes())); }

void AddWords(std::vector<Element>& elements, std::u16string_view text)
{
    size_t added = 0;
    const auto addUpTo = [&](size_t end)
    {
        if (end > added)
            elements.push_back(
                {.type = Element::Text, .text = std::u16string(text.substr(added, end - added))});
    };
    for (size_t close = 0; (close = text.find(u'}', close + 1)) != text.npos;)
        if (const size_t open = text.rfind(u'{', close); open != text.npos)
            if (const auto face = Util::Text::ToNumber<int32_t>(text.substr(open + 1, close - open - 1)))
            {
                addUpTo(open);
                elements.push_back({.type = Element::Face, .face = *face});
                added = close + 1;
            }
    addUpTo(text.size());
}
} // namespace

Message Line(uint64_t roomId, uint64_t sender, std::u16string_view nick, std::u16string_view text)
{
    corvane::im::bj::MsgInfo info;
    info.set_value_1(1);
    info.set_type(corvane::im::bj::MSG_INFO_TYPE_6);
    info.set_text(Util::Convert::Utf8FromWS(nick));
    const std::string data = Bytes(info.SerializeAsString()).toBase64().toStdString();
    Message line{roomId, sender, {{.type = Element::Custom, .tag = "MIF", .data = data}}};
    AddWords(line.elements, text);
    return line;
}

ComPtr<IKZBuffer> Write(const Message& message) { return Pack(ToCbor(message)); }

std::optional<Message> Read(const IKZBuffer& body)
{
    const QCborValue read = Unpack(body);
    return read.isMap() ? std::optional(FromCbor(read)) : std::nullopt;
}

ComPtr<IKZBuffer> WriteAll(const std::deque<Message>& messages)
{
    QCborArray all;
    for (const Message& message : messages)
        all.append(ToCbor(message));
    return Pack(all);
}

std::vector<Message> ReadAll(const IKZBuffer& body)
{
    std::vector<Message> messages;
    for (const QCborValue read : Unpack(body).toArray())
        messages.push_back(FromCbor(read));
    return messages;
}
} // namespace RoomChat
