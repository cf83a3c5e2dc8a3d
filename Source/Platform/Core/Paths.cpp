#include "Platform/Core/Paths.h"

#include "Platform/Core/Text.h"

#include <QStandardPaths>

#include <cstdlib>
#include <filesystem>

namespace
{
std::u16string resourceFolder;
std::u16string appDataFolder;

std::u16string FromEnvironment(const char* name)
{
    const char* value = std::getenv(name);
    return value ? Util::Convert::WSFromUtf8(value) : std::u16string();
}

// The entry of a folder whose name differs in case at most; the name itself when there is none.
std::filesystem::path FindEntry(const std::filesystem::path& folder, const std::filesystem::path& name)
{
    std::error_code error;
    if (std::filesystem::exists(folder / name, error))
        return folder / name;
    const std::u16string wanted = Util::Convert::WSFromUtf8(name.native());
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error))
        if (Util::Text::EqualsNoCase(Util::Convert::WSFromUtf8(entry->path().filename().native()), wanted))
            return entry->path();
    return folder / name;
}

std::u16string FindWithoutCase(const std::u16string& folder, std::u16string_view relativePath)
{
    std::filesystem::path found = Util::Convert::Utf8FromWS(folder);
    const std::filesystem::path wanted = Util::Convert::Utf8FromWS(relativePath);
    std::error_code error;
    if (std::filesystem::exists(found / wanted, error))
        return Util::Convert::WSFromUtf8((found / wanted).native());
    for (const auto& name : wanted)
        found = FindEntry(found, name);
    return Util::Convert::WSFromUtf8(found.native());
}

bool Exists(std::u16string_view file)
{
    std::error_code error;
    return std::filesystem::exists(Util::Convert::Utf8FromWS(file), error);
}

std::u16string Join(const std::u16string& folder, std::u16string_view relativePath)
{
    return folder + u"/" + std::u16string(relativePath);
}

// The code names its pictures ".png", in whatever form they are kept.
std::u16string FindPicture(const std::u16string& folder, std::u16string_view relativePath)
{
    constexpr std::u16string_view png = u".png";
    std::vector<std::u16string> names{std::u16string(relativePath)};
    if (Util::Text::ToLower(relativePath).ends_with(png))
        for (const char16_t* const ending : {u".svg", u".gif"})
            names.push_back(names[0].substr(0, names[0].size() - png.size()) + ending);
    // To ask for each name is much quicker than to look through the folders for the first that fits.
    for (const std::u16string& name : names)
        if (std::u16string file = Join(folder, name); Exists(file))
            return file;
    for (std::u16string& name : names)
    {
        name = FindWithoutCase(folder, name);
        if (Exists(name))
            return name;
    }
    return names[0];
}

struct Alias
{
    std::u16string_view name;
    std::u16string (*folder)();
    std::u16string_view subfolder;
    std::u16string (*find)(const std::u16string& folder, std::u16string_view relativePath) = Join;
};

constexpr Alias aliases[] = {
    {FSAlias::PlatformRes, FS::GetResourceFolder, u"/Pictures", FindPicture},
    {FSAlias::PlatformXtml, FS::GetResourceFolder, u"/Layouts", FindWithoutCase},
    {FSAlias::PlatformXtmlOld, FS::GetResourceFolder, u"/Layouts", FindWithoutCase},
    {FSAlias::PlatformMisc, FS::GetResourceFolder, u"/Misc", FindWithoutCase},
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
    for (const auto& [name, folder, subfolder, find] : aliases)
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
        return find(start, rest);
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
void SetResourceFolder(std::u16string_view folder) { resourceFolder = folder; }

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
