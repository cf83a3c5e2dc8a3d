#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

// A list that may change while it is walked, for everything that calls back: a walk goes on over the list as
// it was when the walk began, and keeps its entries alive. Walking copies nothing; a change during a walk
// does.
template <class T>
class StableList
{
    using Entries = std::vector<T>;

public:
    struct Walk
    {
        std::shared_ptr<const Entries> entries;

        auto begin() const { return entries->begin(); }
        auto end() const { return entries->end(); }
    };

    StableList() = default;
    StableList(const StableList&) = delete;
    StableList& operator=(const StableList&) = delete;

    //     for (const auto& entry : list.All())
    Walk All() const { return {m_entries}; }

    bool IsEmpty() const { return m_entries->empty(); }
    bool Contains(const T& entry) const { return std::ranges::count(*m_entries, entry); }

    void Add(T entry) { Change().push_back(std::move(entry)); }
    void Clear() { m_entries = std::make_shared<Entries>(); }

    // Takes out the first entry that fits, and gives it.
    template <class Fits>
    std::optional<T> Remove(Fits fits)
    {
        const auto at = std::ranges::find_if(*m_entries, fits) - m_entries->begin();
        if (at == std::ssize(*m_entries))
            return std::nullopt;
        Entries& changed = Change();
        std::optional<T> taken = std::move(changed[at]);
        changed.erase(changed.begin() + at);
        return taken;
    }

private:
    Entries& Change()
    {
        if (m_entries.use_count() > 1)
            m_entries = std::make_shared<Entries>(*m_entries);
        return *m_entries;
    }

    std::shared_ptr<Entries> m_entries = std::make_shared<Entries>();
};
