#include "Server/RoomChat.h"

#include "Platform/Core/Text.h"
#include "VUdod_old/Protocol/msginfo.pb.h"

#include <QCborArray>
#include <QCborMap>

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
    Data
};

QByteArray Bytes(std::string_view text) { return {text.data(), qsizetype(text.size())}; }
} // namespace

namespace RoomChat
{
Message Line(uint64_t roomId, uint64_t sender, std::u16string_view nick, std::u16string_view text)
{
    corvane::im::bj::MsgInfo info;
    info.set_value_1(1);
    info.set_type(corvane::im::bj::MSG_INFO_TYPE_6);
    info.set_text(Util::Convert::Utf8FromWS(nick));
    const std::string data = Bytes(info.SerializeAsString()).toBase64().toStdString();
    return {roomId,
            sender,
            {{.type = Element::Custom, .tag = "MIF", .data = data},
             {.type = Element::Text, .text = std::u16string(text)}}};
}

ComPtr<IKZBuffer> Write(const Message& message)
{
    QCborArray elements;
    for (const Element& element : message.elements)
        elements.append(QCborMap{{Type, element.type},
                                 {Text, QString::fromStdU16String(element.text)},
                                 {Face, element.face},
                                 {Tag, Bytes(element.tag)},
                                 {Data, Bytes(element.data)}});
    const QCborMap map{
        {RoomId, qint64(message.roomId)}, {Sender, qint64(message.sender)}, {Elements, elements}};
    return Make<IKZBuffer>(map.toCborValue().toCbor().toStdString());
}

std::optional<Message> Read(const IKZBuffer& body)
{
    const QCborValue read = QCborValue::fromCbor(Bytes(body.Bytes()));
    if (!read.isMap())
        return std::nullopt;
    Message message{uint64_t(read[RoomId].toInteger()), uint64_t(read[Sender].toInteger()), {}};
    for (const QCborValue element : read[Elements].toArray())
        message.elements.push_back({.type = int32_t(element[Type].toInteger()),
                                    .text = element[Text].toString().toStdU16String(),
                                    .face = int32_t(element[Face].toInteger()),
                                    .tag = element[Tag].toByteArray().toStdString(),
                                    .data = element[Data].toByteArray().toStdString()});
    return message;
}
} // namespace RoomChat
