#include "Tests/Protocol/Schemas.h"

#include "VUdod_old/Protocol/AllMessages.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <charconv>
#include <fstream>

using namespace google::protobuf;

namespace
{
struct Pool
{
    Pool()
    {
        std::ifstream file(SCHEMAS, std::ios::binary);
        FileDescriptorSet set;
        if (!set.ParseFromIstream(&file))
            throw std::runtime_error("no descriptors in " SCHEMAS);
        for (auto& schema : set.file())
            files.push_back(pool.BuildFile(schema));
    }

    DescriptorPool pool;
    std::vector<const FileDescriptor*> files;
};

const Pool& GetPool()
{
    static const Pool pool;
    return pool;
}
} // namespace

std::vector<const FileDescriptor*> Schemas() { return GetPool().files; }

const Descriptor* FindType(const std::string& type) { return GetPool().pool.FindMessageTypeByName(type); }

std::unique_ptr<MessageLite> NewMessage(std::string_view type)
{
    auto found =
        std::ranges::find_if(allMessages, [&](auto* message) { return message->GetTypeName() == type; });
    if (found == std::end(allMessages))
        throw std::runtime_error("no message " + std::string(type));
    return std::unique_ptr<MessageLite>((*found)->New());
}

std::string Write(const std::string& type, const std::string& text)
{
    DynamicMessageFactory factory;
    std::unique_ptr<Message> message(factory.GetPrototype(FindType(type))->New());
    TextFormat::Parser parser;
    parser.AllowPartialMessage(true);
    EXPECT_TRUE(parser.ParseFromString(text, message.get())) << type << " " << text;
    return message->SerializePartialAsString();
}

std::string FromHex(std::string_view hex)
{
    std::string bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 3)
    {
        uint8_t byte = 0;
        std::from_chars(&hex[i], &hex[i] + 2, byte, 16);
        bytes += char(byte);
    }
    return bytes;
}

std::string ToHex(std::string_view bytes)
{
    std::string hex;
    for (uint8_t byte : bytes)
    {
        constexpr char digits[] = "0123456789ABCDEF";
        hex += hex.empty() ? "" : " ";
        hex += digits[byte >> 4];
        hex += digits[byte & 15];
    }
    return hex;
}
