#include "Platform/Core/StringTable.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <map>

namespace
{
using Pack = std::map<std::u16string, std::u16string, std::less<>>;
using Packs = std::map<std::u16string, Pack, std::less<>>;

// Addresses are written relative to this one.
constexpr char16_t serverKey[] = u"URL_Server";

Packs ReadTexts()
{
    const std::u16string path = FS::CombineQNC(FS::GetResourceFolder(), u"Texts.ini");
    const auto content = FS::ReadFile(path);
    if (!content)
        Util::Log::Write(Util::Log::Failure, u"StringTable", u"cannot read %s", path);
    Packs packs;
    Util::Ini::Read(Util::Convert::WSFromUtf8(content.value_or("")),
                    [&](auto pack, auto key, auto text)
                    {
                        packs[std::u16string(pack)].insert_or_assign(
                            std::u16string(key), Util::Text::ReplaceAll(text, u"\\n", u"\n"));
                    });
    return packs;
}

Packs& Texts()
{
    static Packs packs = ReadTexts();
    return packs;
}

std::u16string_view Find(std::u16string_view key, std::u16string_view pack)
{
    if (const auto texts = Texts().find(pack); texts != Texts().end())
        if (const auto found = texts->second.find(key); found != texts->second.end())
            return found->second;
    Util::Log::Write(Util::Log::Failure, u"StringTable", u"Texts.ini: no %s in [%s]", key, pack);
    return {};
}
} // namespace

std::u16string KZLoadString(std::u16string_view key, std::u16string_view pack)
{
    const std::u16string_view text = Find(key, pack);
    return key.starts_with(u"URL_") ? FormatNamed(text, {{serverKey, Find(serverKey, pack)}})
                                    : std::u16string(text);
}

void KZSetString(std::u16string_view key, std::u16string_view pack, std::u16string_view text)
{
    Texts()[std::u16string(pack)].insert_or_assign(std::u16string(key), std::u16string(text));
}

void KZResetStrings() { Texts() = ReadTexts(); }
