#pragma once

#include <cstdint>
#include <list>
#include <string>
#include <unordered_map>

class CViewItemBase;

// The caller chooses the values, and gets them back with a click on the keyword.
struct TTEXTKEYWORD
{
    std::u16string text;
    uint32_t kind = 0;
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    uint64_t value = 0;
};

// Turns keywords in a text into links. Each is searched only in what earlier keywords have left over.
class TextFilter
{
public:
    // A keyword that is known already keeps its place, and gets the new values.
    void AddKeyword(TTEXTKEYWORD keyword);
    void RemoveKeyword(std::u16string_view text);

    // Adds the text to the item; the options apply to everything that is no keyword. While there are no
    // keywords, adds nothing and returns false.
    bool Filter(CViewItemBase& item, std::u16string_view text, bool parseAddresses, bool parseTickets);

    // Null when the link is no keyword.
    const TTEXTKEYWORD* LookupLink(uint32_t linkId) const;
    void ForgetLink(uint32_t linkId) { m_links.erase(linkId); }

private:
    std::list<TTEXTKEYWORD> m_keywords;
    std::unordered_map<uint32_t, const TTEXTKEYWORD*> m_links;
};
