// The schemas as protoc read them, for tests that go over all messages or name them in tables.
#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message_lite.h>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The descriptors of all schemas, also of those whose generated classes have none.
std::vector<const google::protobuf::FileDescriptor*> Schemas();
const google::protobuf::Descriptor* FindType(const std::string& type);

// An empty message of the generated class.
std::unique_ptr<google::protobuf::MessageLite> NewMessage(std::string_view type);

// The bytes of a message in text form ("room_id: 5 uid: 7"), whether it is complete or not.
std::string Write(const std::string& type, const std::string& text);

// "08 05" and back.
std::string FromHex(std::string_view hex);
std::string ToHex(std::string_view bytes);
