#include "Tests/Protocol/Schemas.h"
#include "VUdod_old/Protocol/AllMessages.h"
#include "VUdod_old/Protocol/Commands.h"

#include <gmock/gmock.h>
#include <google/protobuf/descriptor.pb.h>

#include <algorithm>
#include <fstream>
#include <map>

using namespace google::protobuf;

namespace
{
// The lines of fields.txt, with those that run on joined.
std::vector<std::string> ReadListing()
{
    std::vector<std::string> lines;
    std::ifstream file(LISTING);
    for (std::string line; std::getline(file, line);)
    {
        if (line.starts_with("    "))
            lines.back() += line.substr(3);
        else if (!line.empty() && line[0] != '#')
            lines.push_back(line);
    }
    return lines;
}

// The name of a type as the file `user` refers to it: without the package when both have the same.
std::string ShortName(const std::string& type, const FileDescriptor& user)
{
    return type.starts_with(user.package() + ".") ? type.substr(user.package().size() + 1) : type;
}

std::string Describe(const FieldDescriptor& field)
{
    std::string type = field.type_name();
    if (field.message_type())
        type = ShortName(field.message_type()->full_name(), *field.file());
    if (field.enum_type())
        type = ShortName(field.enum_type()->full_name(), *field.file());

    std::string text = std::to_string(field.number()) + " " + field.name() + " " + type;
    if (field.is_required())
        text += "!";
    if (field.is_repeated())
        text += "*";

    FieldDescriptorProto declared;
    field.CopyTo(&declared);
    if (declared.has_default_value())
        text += "=" + declared.default_value();
    return text;
}

void DescribeMessages(const Descriptor& message, std::vector<std::string>& lines)
{
    std::string line = ShortName(message.full_name(), *message.file());
    for (int i = 0; i < message.field_count(); ++i)
        line += (i == 0 ? ": " : ", ") + Describe(*message.field(i));
    lines.push_back(line);
    for (int i = 0; i < message.nested_type_count(); ++i)
        DescribeMessages(*message.nested_type(i), lines);
}

std::string Describe(const EnumDescriptor& type)
{
    std::string line = "enum " + type.full_name();
    for (int i = 0; i < type.value_count(); ++i)
        line +=
            (i == 0 ? ": " : ", ") + std::to_string(type.value(i)->number()) + " " + type.value(i)->name();
    return line;
}

std::vector<std::string> DescribeSchemas()
{
    std::vector<std::string> lines;
    std::map<std::string, std::string> enums;
    auto addEnums = [&](auto& scope)
    {
        for (int i = 0; i < scope.enum_type_count(); ++i)
            enums[scope.enum_type(i)->full_name()] = Describe(*scope.enum_type(i));
    };

    auto schemas = Schemas();
    std::ranges::sort(schemas, {}, [](auto* schema) { return schema->name(); });
    for (auto* schema : schemas)
    {
        bool lite = schema->options().optimize_for() == FileOptions::LITE_RUNTIME;
        std::string line = "file " + schema->name() + ", package " + schema->package() +
                           (lite ? ", lite" : ", descriptor-backed");
        for (int i = 0; i < schema->dependency_count(); ++i)
            line += (i == 0 ? ", imports " : " ") + schema->dependency(i)->name();
        lines.push_back(line);

        addEnums(*schema);
        for (int i = 0; i < schema->message_type_count(); ++i)
        {
            addEnums(*schema->message_type(i));
            DescribeMessages(*schema->message_type(i), lines);
        }
    }
    for (auto& [name, line] : enums)
        lines.push_back(line);
    return lines;
}

template <class Message>
std::string TypeName()
{
    if constexpr (std::is_void_v<Message>)
        return "none";
    else
        return Message().GetTypeName();
}
template <class Request, class Reply>
std::string Describe(const CommandOf<Request, Reply>& command)
{
    return "command " + std::to_string(command) + " " + TypeName<Request>() + " " + TypeName<Reply>();
}
template <class Message>
std::string Describe(const PushOf<Message>& push)
{
    return "push " + std::to_string(push) + " " + TypeName<Message>();
}

void DescribeCommands(std::vector<std::string>& lines)
{
    std::map<uint32_t, std::string> byNumber;
#define COMMAND(name, number, ...) byNumber[number] = Describe(Command::name);
#include "VUdod_old/Protocol/Commands.inc"
    for (const auto& [number, line] : byNumber)
        lines.push_back(line);
#define PUSH(name, number, Message) lines.push_back(Describe(Push::name));
#include "VUdod_old/Protocol/Commands.inc"
}

// The lines that the others lack, folded as fields.txt is.
std::string Missing(std::vector<std::string> lines, std::vector<std::string> from)
{
    constexpr size_t width = 110;
    std::vector<std::string> missing;
    std::ranges::sort(lines);
    std::ranges::sort(from);
    std::ranges::set_difference(lines, from, std::back_inserter(missing));
    std::string text;
    for (std::string& line : missing)
    {
        for (size_t begin = 0; line.size() - begin > width;)
        {
            const size_t comma = line.rfind(", ", begin + width - 1);
            if (comma == line.npos || comma < begin)
                break;
            line.replace(comma + 1, 1, "\n    ");
            begin = comma + 2;
        }
        text += line + "\n";
    }
    return text;
}
} // namespace

TEST(SchemaTest, SchemasAndCommandsAgreeWithTheListing)
{
    auto listed = ReadListing();
    auto built = DescribeSchemas();
    DescribeCommands(built);

    const std::string outdated = Missing(listed, built), lacking = Missing(built, listed);
    EXPECT_TRUE(outdated.empty()) << "fields.txt has lines that no longer hold:\n" << outdated;
    EXPECT_TRUE(lacking.empty()) << "fields.txt lacks these lines:\n" << lacking;
}

TEST(SchemaTest, EachMessageHasItsClass)
{
    std::vector<std::string> declared, generated;
    for (auto* schema : Schemas())
        for (int i = 0; i < schema->message_type_count(); ++i)
            declared.push_back(schema->message_type(i)->full_name());
    for (auto* message : allMessages)
        generated.push_back(message->GetTypeName());

    EXPECT_THAT(generated, testing::UnorderedElementsAreArray(declared));
}

// The linker drops generated code that nobody calls, unless it is linked as objects.
TEST(SchemaTest, DescriptorsAreRegisteredUnderBareFileNames)
{
    for (auto* name : {"common_types.proto", "common_user.proto", "lumabox_gift.proto",
                       "ZrLoveUserInfo.proto", "tuku_datareport.proto", "public_cmd.proto"})
        EXPECT_TRUE(DescriptorPool::generated_pool()->FindFileByName(name)) << name;
}
