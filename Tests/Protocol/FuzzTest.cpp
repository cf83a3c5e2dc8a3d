#include "Tests/Protocol/Schemas.h"
#include "VUdod_old/Protocol/AllMessages.h"
#include "VUdod_old/Protocol/Messages.h"

#include <gtest/gtest.h>

#include <chrono>
#include <random>

using namespace google::protobuf;

namespace
{
#ifdef __SANITIZE_ADDRESS__
constexpr std::chrono::seconds duration{60};
#else
constexpr std::chrono::seconds duration{2};
#endif

std::string Varint(uint64_t number)
{
    std::string bytes;
    for (; number > 127; number >>= 7)
        bytes += char(number | 128);
    return bytes + char(number);
}

class Fuzzer
{
public:
    explicit Fuzzer(uint32_t seed) : m_random(seed) {}

    size_t Below(size_t limit) { return m_random() % limit; }

    std::string Noise(size_t size)
    {
        std::string bytes(size, 0);
        for (char& byte : bytes)
            byte = char(m_random());
        return bytes;
    }

    // A message with all its required fields and some of the others.
    std::string Sample(const Descriptor& type, int depth = 0)
    {
        std::string bytes;
        for (int i = 0; i < type.field_count(); ++i)
        {
            const auto& field = *type.field(i);
            const size_t most = field.is_repeated() ? 4 : 2;
            for (size_t count = field.is_required() ? 1 : depth < 4 ? Below(most) : 0; count > 0; --count)
                bytes += Value(field, depth);
        }
        return bytes;
    }

    void Damage(std::string& bytes)
    {
        for (size_t times = 1 + Below(3); times > 0; --times)
        {
            const size_t place = Below(bytes.size() + 1);
            switch (Below(5))
            {
            case 0: bytes.resize(place); break;
            case 1: bytes.insert(place, Noise(1 + Below(4))); break;
            case 2: bytes.erase(place, 1 + Below(4)); break;
            case 3: bytes.insert(place, bytes.substr(Below(bytes.size() + 1), 16)); break;
            default:
                if (place < bytes.size())
                    bytes[place] = char(bytes[place] ^ (1 << Below(8)));
            }
        }
    }

private:
    std::string Value(const FieldDescriptor& field, int depth)
    {
        auto tag = [&](int wireType) { return Varint(field.number() << 3 | wireType); };
        auto sized = [&](const std::string& content) { return tag(2) + Varint(content.size()) + content; };
        switch (field.cpp_type())
        {
        case FieldDescriptor::CPPTYPE_MESSAGE: return sized(Sample(*field.message_type(), depth + 1));
        case FieldDescriptor::CPPTYPE_STRING: return sized(Noise(Below(20)));
        case FieldDescriptor::CPPTYPE_DOUBLE: return tag(1) + Noise(8);
        case FieldDescriptor::CPPTYPE_FLOAT: return tag(5) + Noise(4);
        case FieldDescriptor::CPPTYPE_ENUM:
        {
            const auto& type = *field.enum_type();
            return tag(0) + Varint(type.value(int(Below(type.value_count())))->number());
        }
        default: return tag(0) + Varint(m_random() >> Below(64));
        }
    }

    std::mt19937_64 m_random;
};

// What could be read must come out the same when it is written and read again.
void ExpectStable(const MessageLite& message, const std::string& input)
{
    const auto bytes = message.SerializeAsString();
    const std::unique_ptr<MessageLite> again(message.New());
    EXPECT_TRUE(ParseMessage(*again, bytes.data(), bytes.size()))
        << message.GetTypeName() << ": " << ToHex(input);
    EXPECT_EQ(ToHex(again->SerializeAsString()), ToHex(bytes))
        << message.GetTypeName() << ": " << ToHex(input);
}
} // namespace

TEST(FuzzTest, AnyBytesAreReadOrRefusedByEveryMessage)
{
    LogSilencer silence;
    Fuzzer fuzzer(20);
    size_t read = 0, refused = 0;
    const auto end = std::chrono::steady_clock::now() + duration;
    while (std::chrono::steady_clock::now() < end && !HasFailure())
    {
        for (const auto* prototype : allMessages)
        {
            const std::unique_ptr<MessageLite> message(prototype->New());
            const auto sample = fuzzer.Sample(*FindType(message->GetTypeName()));
            ASSERT_TRUE(ParseMessage(*message, sample.data(), sample.size())) << ToHex(sample);

            for (int i = 0; i < 8; ++i)
            {
                auto bytes = i == 0 ? fuzzer.Noise(fuzzer.Below(40)) : sample;
                fuzzer.Damage(bytes);
                const bool whole = ParseMessage(*message, bytes.data(), bytes.size());
                ++(whole ? read : refused);
                if (whole)
                    ExpectStable(*message, bytes);
            }
        }
    }
    EXPECT_GT(read, 1000u);
    EXPECT_GT(refused, 1000u);
    RecordProperty("messages", std::to_string(read + refused));
}
