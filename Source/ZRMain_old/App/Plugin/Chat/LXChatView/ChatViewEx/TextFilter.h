#pragma once

#include <cstdint>
#include <list>
#include <string>
#include <unordered_map>

class CViewItemBase;

// The values are the caller's, and come back with a click.
struct TTEXTKEYWORD
{
    std::u16string text;
    uint32_t kind = 0;
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    uint64_t value = 0;
};

// Makes links of the keywords in a text. A keyword is looked for only in what the earlier ones have left.
class TextFilter
{
public:
    // One that is known keeps its place, and gets the new values.
    void AddKeyword(TTEXTKEYWORD keyword);
    void RemoveKeyword(std::u16string_view text);

    // Adds the text to the item; what is no keyword, with these options. Without keywords it adds nothing,
    // and says so.
    bool Filter(CViewItemBase& item, std::u16string_view text, bool parseAddresses, bool parseTickets);

    // Null when the link is no keyword.
    const TTEXTKEYWORD* LookupLink(uint32_t linkId) const;
    void ForgetLink(uint32_t linkId) { m_links.erase(linkId); }

private:
    std::list<TTEXTKEYWORD> m_keywords;
    std::unordered_map<uint32_t, const TTEXTKEYWORD*> m_links;
};
