#include "Platform/Core/Paths.h"

#include "Platform/Core/Text.h"

#include <QDir>
#include <QStandardPaths>

#include <filesystem>
#include <map>

namespace
{
std::u16string resourceFolder;
std::optional<std::map<std::u16string, std::u16string>> ownFiles;
std::u16string appDataFolder;

std::u16string FromEnvironment(const char* name)
{
    return QDir::cleanPath(qEnvironmentVariable(name)).toStdU16String();
}

// What the resource folder holds, by the same names in lower case.
const std::map<std::u16string, std::u16string>& OwnFiles()
{
    if (!ownFiles)
    {
        ownFiles.emplace();
        const std::filesystem::path folder = Util::Convert::Utf8FromWS(FS::GetResourceFolder());
        using enum std::filesystem::directory_options;
        std::error_code error, ignored;
        std::filesystem::recursive_directory_iterator entry(
            folder, follow_directory_symlink | skip_permission_denied, error);
        for (; !error && entry != std::filesystem::end(entry); entry.increment(error))
        {
            if (entry->is_directory(ignored))
                continue;
            std::u16string file = Util::Convert::WSFromUtf8(entry->path().native());
            ownFiles->emplace(Util::Text::ToLower(file), std::move(file));
        }
    }
    return *ownFiles;
}

const std::u16string* FindOwnFile(const std::u16string& inLowerCase)
{
    const auto found = OwnFiles().find(inLowerCase);
    return found != OwnFiles().end() ? &found->second : nullptr;
}

// The code names its pictures ".png", in whatever form they are kept.
std::u16string FindInAnyForm(const std::u16string& wanted)
{
    constexpr std::u16string_view png = u".png";
    const std::u16string name = Util::Text::ToLower(wanted);
    const std::u16string* found = FindOwnFile(name);
    if (name.ends_with(png))
        for (const char16_t* const form : {u".svg", u".gif"})
            found = found ? found : FindOwnFile(name.substr(0, name.size() - png.size()) + form);
    return found ? *found : wanted;
}

struct Alias
{
    std::u16string_view name;
    std::u16string (*folder)();
    std::u16string_view subfolder;
};

constexpr Alias aliases[] = {
    {FSAlias::PlatformRes, FS::GetResourceFolder, u"/Pictures"},
    {FSAlias::PlatformXtml, FS::GetResourceFolder, u"/Layouts"},
    {FSAlias::PlatformXtmlOld, FS::GetResourceFolder, u"/Layouts"},
    {FSAlias::PlatformMisc, FS::GetResourceFolder, u"/Misc"},
    {FSAlias::GlobalSysTemp, FS::GetAppDataFolder, u"/Corvane/ZR/Temp"},
    {FSAlias::UserSysWinTemp, FS::GetAppDataFolder, u"/Temp"},
    {FSAlias::OSRoot, [] { return std::u16string(); }, u""},
};
} // namespace

namespace FS
{
std::u16string ConvertToPureFile(std::u16string_view path)
{
    std::u16string plain = Util::Text::ReplaceAll(path, u"\\", u"/");
    for (const auto& [name, folder, subfolder] : aliases)
    {
        if (!Util::Text::EqualsNoCase(path.substr(0, name.size()), name))
            continue;
        const std::u16string start = folder() + std::u16string(subfolder);
        std::u16string_view rest = std::u16string_view(plain).substr(name.size());
        // Some callers put the alias before the full path of its own folder.
        if (!start.empty() && rest.starts_with(start))
            rest.remove_prefix(start.size());
        while (rest.starts_with(u'/'))
            rest.remove_prefix(1);
        const std::u16string file = start + u"/" + std::u16string(rest);
        return folder == GetResourceFolder ? FindInAnyForm(file) : file;
    }
    return plain;
}

std::u16string CombineQNC(std::u16string_view folder, std::u16string_view relativePath)
{
    const auto isSlash = [](char16_t c) { return c == u'\\' || c == u'/'; };
    while (!relativePath.empty() && isSlash(relativePath.front()))
        relativePath.remove_prefix(1);
    std::u16string path(folder);
    if (!path.empty() && !isSlash(path.back()) && path.back() != u':')
        path += u'\\';
    return path.append(relativePath);
}

std::u16string GetResourceFolder()
{
    if (resourceFolder.empty())
        resourceFolder = FromEnvironment("ZR_RESOURCES");
    if (resourceFolder.empty())
        resourceFolder = Util::Convert::WSFromUtf8(SOURCE_RESOURCES);
    return resourceFolder;
}
void SetResourceFolder(std::u16string_view folder)
{
    resourceFolder = folder;
    ownFiles.reset();
}

bool IsOwnFile(std::u16string_view file)
{
    const std::u16string* const found = FindOwnFile(Util::Text::ToLower(file));
    return found && *found == file;
}

std::u16string GetAppDataFolder()
{
    if (appDataFolder.empty())
        appDataFolder = FromEnvironment("APPDATA");
    if (appDataFolder.empty())
        appDataFolder =
            QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation).toStdU16String();
    return appDataFolder;
}
void SetAppDataFolder(std::u16string_view folder) { appDataFolder = folder; }
} // namespace FS
