#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

// A list that may change while it is walked, for everything that calls back: a walk goes on over the list as
// it was when the walk began, and keeps its entries alive. Walking copies nothing; a change during a walk
// does.
template <class T>
class StableList
{
    struct Version
    {
        std::vector<T> entries;
        uint32_t users = 1;
    };

public:
    class Walk
    {
    public:
        explicit Walk(Version* version) : m_version(version)
        {
            if (version)
                ++version->users;
        }
        ~Walk() { LetGo(m_version); }
        Walk(const Walk&) = delete;
        Walk& operator=(const Walk&) = delete;

        auto begin() const { return Entries(m_version).cbegin(); }
        auto end() const { return Entries(m_version).cend(); }

    private:
        Version* m_version;
    };

    StableList() = default;
    ~StableList() { LetGo(m_version); }
    StableList(const StableList&) = delete;
    StableList& operator=(const StableList&) = delete;

    //     for (const auto& entry : list.All())
    Walk All() const { return Walk(m_version); }

    bool IsEmpty() const { return Entries(m_version).empty(); }
    bool Contains(const T& entry) const
    {
        const auto& entries = Entries(m_version);
        return std::find(entries.begin(), entries.end(), entry) != entries.end();
    }

    void Add(T entry) { Change().push_back(std::move(entry)); }
    void Clear() { LetGo(std::exchange(m_version, nullptr)); }

    // Takes out the first entry that fits, and gives it.
    template <class Fits>
    std::optional<T> Remove(Fits fits)
    {
        const auto& entries = Entries(m_version);
        const auto found = std::find_if(entries.begin(), entries.end(), fits);
        if (found == entries.end())
            return std::nullopt;
        const auto at = found - entries.begin();
        auto& changed = Change();
        std::optional<T> taken = std::move(changed[at]);
        changed.erase(changed.begin() + at);
        return taken;
    }

private:
    static const std::vector<T>& Entries(const Version* version)
    {
        static const std::vector<T> none;
        return version ? version->entries : none;
    }
    static void LetGo(Version* version)
    {
        if (version && --version->users == 0)
            delete version;
    }

    std::vector<T>& Change()
    {
        if (!m_version || m_version->users > 1)
        {
            auto* copy = new Version{Entries(m_version)};
            LetGo(std::exchange(m_version, copy));
        }
        return m_version->entries;
    }

    // Null while there is nothing in it: most lists stay empty.
    Version* m_version = nullptr;
};
