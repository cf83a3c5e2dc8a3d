#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>

namespace
{
// Which files may include which headers, as patterns for the start of a path below Source. The first row that
// fits a file counts; $1 is what its brackets have matched. "Qt" stands for any header of Qt.
struct Arrow
{
    const char* from;
    std::string to;
};

const std::string platform = "Platform/(?!.*Private/)";
const std::string protocol = "VUdod_old/Protocol/";
const std::string belowApp = platform + "|VUdod/|VUdod_old/Include/|" + protocol;
const std::string sharedInApp =
    belowApp + R"(|ZRMain_old/(ClassMap\.h|App/(Include/|Ctrl/|ZR(AppUtil|Globals)\.h)))";

const Arrow arrows[] = {
    {R"(Platform/(?!.*Private/).*\.h$)", platform},
    {"Platform/", "Platform/|Qt"},
    {"VUdod_old/Protocol/", platform + "|" + protocol},
    {"VUdod/", belowApp},
    {"VUdod_old/Include/", belowApp},
    {"VUdod_old/", belowApp + "|VUdod_old/"},
    {"ZRMain_old/App/Include/", belowApp + "|ZRMain_old/App/Include/"},
    {"ZRMain_old/App/Ctrl/", sharedInApp},
    {"ZRMain_old/App/Plugin/([^/]+)/", sharedInApp + "|ZRMain_old/App/Plugin/($1/|[^/]+$)"},
    {R"(ZRMain_old/App/Plugin/PluginTable\.cpp)", sharedInApp + "|ZRMain_old/App/Plugin/"},
    {"ZRMain_old/App/", belowApp + "|ZRMain_old/(?!App/Plugin/.*/)"},
    {"ZRMain_old/", belowApp + "|VUdod_old/|ZRMain_old/(?!App/Plugin/.*/)"},
    {"Server/", platform + "|" + protocol + "|Server/|Qt"},
    {"Host/", platform + "|" + protocol + "|Server/|Qt|Host/|(VUdod|VUdod_old|ZRMain_old/App)/Include/"},
};

bool StartsAs(const std::string& path, const std::string& pattern, std::smatch* caught = nullptr)
{
    static std::map<std::string, std::regex> compiled;
    std::smatch match;
    return std::regex_search(path, caught ? *caught : match,
                             compiled.try_emplace(pattern, pattern).first->second,
                             std::regex_constants::match_continuous);
}

bool MayInclude(const std::string& file, const std::string& header)
{
    for (const auto& [from, to] : arrows)
        if (std::smatch caught; StartsAs(file, from, &caught))
            return StartsAs(header, caught.format(to));
    return false;
}

// The headers of our own and of Qt that a file includes.
std::vector<std::string> IncludesOf(const std::filesystem::path& file)
{
    static const std::regex include(
        R"x(#\s*include\s*(?:"(.*)"|<(Q.*|(?:Platform|VUdod|ZRMain_old|Host|Server)\w*/.*)>))x");
    std::vector<std::string> headers;
    std::ifstream text(file);
    std::smatch match;
    for (std::string line; std::getline(text, line);)
        if (line.starts_with('#') && std::regex_search(line, match, include) &&
            !match.str(1).ends_with(".moc"))
        {
            const std::string header = match.str(1) + match.str(2);
            headers.push_back(header.starts_with('Q') ? "Qt"
                                                      : std::filesystem::path(header).lexically_normal());
        }
    return headers;
}
} // namespace

TEST(Arrows, PointOneWayInAllSources)
{
    const std::filesystem::path sources = SOURCES;
    size_t count = 0;
    for (const std::filesystem::path& path : std::filesystem::recursive_directory_iterator(sources))
        if (path.extension() == ".h" || path.extension() == ".cpp")
            for (const std::string& header : IncludesOf(path))
            {
                const std::string file = path.lexically_relative(sources);
                EXPECT_TRUE(MayInclude(file, header)) << file << " may not include " << header;
                ++count;
            }
    EXPECT_GT(count, 1000u) << "the sources were not read";
}

TEST(Arrows, ForbidTheWaysBack)
{
    const std::pair<const char*, const char*> forbidden[] = {
        {"Platform/Graphics/Canvas.h", "Qt"},
        {"Platform/Graphics/Canvas.h", "Platform/Graphics/Private/Picture.h"},
        {"Platform/Core/Log.cpp", "VUdod/Base/Util/Core.h"},
        {"VUdod/Base/Util/Kernel.cpp", "VUdod_old/Kernel/RoomMgr/ZRRoom.h"},
        {"VUdod_old/Kernel/RoomMgr/ZRRoom.cpp", "ZRMain_old/App/Include/IZRPlugin.h"},
        {"ZRMain_old/App/ZRSession.cpp", "Qt"},
        {"ZRMain_old/App/ZRSession.cpp", "Platform/Gui/Private/Node.h"},
        {"ZRMain_old/App/Ctrl/FloatingLogic.cpp", "ZRMain_old/App/Plugin/Gift/ZRGiftCtrl.h"},
        {"ZRMain_old/App/Plugin/Chat/ZRChatCtrl.cpp", "ZRMain_old/App/Plugin/Gift/ZRGiftCtrl.h"},
        {"ZRMain_old/App/Plugin/Chat/ZRChatCtrl.cpp", "VUdod_old/Kernel/RoomMgr/ZRRoom.h"},
        {"Server/Room.cpp", "Host/HostClient.h"},
        {"Host/HostProgram.cpp", "ZRMain_old/App/ZRSession.h"},
        {"Elsewhere/New.cpp", "Platform/Core/Log.h"},
    };
    for (const auto& [file, header] : forbidden)
        EXPECT_FALSE(MayInclude(file, header)) << file << " includes " << header;
}
