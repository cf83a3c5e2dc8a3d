#include "Platform/Windows/Registry.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/Ini.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/Text.h"

#include <cstdlib>

std::u16string GetRegistryFile() { return FS::GetAppDataFolder() + u"/Corvane/ZR/Registry.ini"; }

std::u16string ReadRegistryText(RegistryRoot root, std::u16string_view key, std::u16string_view name)
{
    std::u16string section =
        root == RegistryRoot::LocalMachine ? u"HKEY_LOCAL_MACHINE\\" : u"HKEY_CURRENT_USER\\";
    section += key;
    const std::u16string text = Util::Convert::WSFromUtf8(FS::ReadFile(GetRegistryFile()).value_or(""));
    return Util::Ini::Find(text, section, name.empty() ? u"@" : name).value_or(u"");
}

std::u16string GetProgramFilesFolder()
{
    const char* const folder = std::getenv("ProgramFiles");
    return Util::Convert::WSFromUtf8(folder ? folder : "/opt");
}
