#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <unordered_map>

struct TRICHLINK
{
    // Callers may use other numbers too.
    enum Kind : int32_t
    {
        Nick = 0,
        MarkedNick = 1,
        OtherNick = 2,
        Url = 3,
        Ticket = 4,
        Other = 5 // pictures, keywords, and the names in the room's chat
    };

    int32_t kind = Other;
    std::u16string text;
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    std::u16string data; // its tip
    uint32_t id = 0;
};

// The links of all items of one view.
class CLinkMgrEx
{
public:
    std::function<void(const TRICHLINK& link)> onLinkRemove;

    // Gives its id, which is never 0 or -1.
    uint32_t Add(TRICHLINK link);
    const TRICHLINK* Find(uint32_t id) const;
    void Remove(uint32_t id);
    // The ids start again at 1.
    void Clear();

private:
    std::unordered_map<uint32_t, TRICHLINK> m_links;
    uint32_t m_lastId = 0;
};
