#pragma once

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <unistd.h>
#include <vector>

// The processes that the web engine has started for this one, by their ids.
namespace PageProcesses
{
// A number of a process's state, counted as in proc(5): the 4th is its parent. 0 for a process that has gone.
inline uint64_t Figure(const std::string& id, int number)
{
    std::string state;
    std::getline(std::ifstream("/proc/" + id + "/stat"), state);
    std::istringstream fields(state.substr(state.rfind(')') + 1));
    std::string field;
    for (int i = 3; i <= number; ++i)
        fields >> field;
    return strtoull(field.c_str(), nullptr, 10);
}

inline std::vector<std::string> All()
{
    std::multimap<std::string, std::string> children;
    for (const auto& entry : std::filesystem::directory_iterator("/proc"))
        if (const std::string id = entry.path().filename(); isdigit(id[0]))
            children.emplace(std::to_string(Figure(id, 4)), id);
    std::vector<std::string> family{std::to_string(getpid())};
    for (size_t i = 0; i < family.size(); ++i)
        for (auto [child, end] = children.equal_range(family[i]); child != end; ++child)
            family.push_back(child->second);
    return {family.begin() + 1, family.end()};
}

// The time of all these processes together, in milliseconds.
inline double ProcessorTime()
{
    constexpr int userTime = 14;
    constexpr int systemTime = 15;
    uint64_t ticks = 0;
    for (const std::string& id : All())
        ticks += Figure(id, userTime) + Figure(id, systemTime);
    return double(ticks) * 1000 / double(sysconf(_SC_CLK_TCK));
}

// Counts the processes that run a page, without those from which they are forked. Those have a single thread;
// the command lines do not always tell the two kinds apart.
inline size_t CountRenderers()
{
    constexpr int threads = 20;
    size_t count = 0;
    for (const std::string& id : All())
        count += Figure(id, threads) > 1;
    return count;
}
} // namespace PageProcesses
