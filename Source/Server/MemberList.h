#pragma once

#include <cstdint>
#include <ext/pb_ds/assoc_container.hpp>
#include <ext/pb_ds/tree_policy.hpp>
#include <vector>

namespace Server
{
// The people of a room in the order of its list: role holders first, each group by time of entry. A change or
// a page costs about the same in a room of 20 and in one of 20,000.
class MemberList
{
public:
    struct Place
    {
        bool isOrdinary;
        uint64_t entry; // counts the entries into the room

        auto operator<=>(const Place&) const = default;
    };

    void Add(Place place, uint64_t uid)
    {
        m_places.insert({place, uid});
        m_roleHolders += !place.isOrdinary;
    }
    void Remove(Place place)
    {
        if (m_places.erase(place))
            m_roleHolders -= !place.isOrdinary;
    }

    size_t Count() const { return m_places.size(); }
    size_t RoleHolders() const { return m_roleHolders; }
    std::vector<uint64_t> Range(size_t first, size_t count) const
    {
        std::vector<uint64_t> uids;
        for (auto place = m_places.find_by_order(first); place != m_places.end() && uids.size() < count;
             ++place)
            uids.push_back(place->second);
        return uids;
    }

private:
    // A search tree that also finds its n-th entry.
    __gnu_pbds::tree<Place, uint64_t, std::less<Place>, __gnu_pbds::rb_tree_tag,
                     __gnu_pbds::tree_order_statistics_node_update>
        m_places;
    size_t m_roleHolders = 0;
};
} // namespace Server
