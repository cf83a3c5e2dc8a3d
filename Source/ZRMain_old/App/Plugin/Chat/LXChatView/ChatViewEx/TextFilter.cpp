#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/TextFilter.h"

#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ViewItemBase.h"

void TextFilter::AddKeyword(TTEXTKEYWORD keyword)
{
    const auto known = std::ranges::find(m_keywords, keyword.text, &TTEXTKEYWORD::text);
    (known != m_keywords.end() ? *known : m_keywords.emplace_back()) = std::move(keyword);
}

void TextFilter::RemoveKeyword(std::u16string_view text)
{
    std::erase_if(m_links, [=](const auto& link) { return link.second->text == text; });
    std::erase_if(m_keywords, [=](const TTEXTKEYWORD& keyword) { return keyword.text == text; });
}

bool TextFilter::Filter(CViewItemBase& item, std::u16string_view text, bool parseAddresses, bool parseTickets)
{
    if (m_keywords.empty())
        return false;
    struct Piece
    {
        std::u16string_view text;
        const TTEXTKEYWORD* keyword = nullptr;
    };
    std::list<Piece> pieces{{text}};
    for (const TTEXTKEYWORD& keyword : m_keywords)
        for (auto piece = pieces.begin(); piece != pieces.end() && !keyword.text.empty(); ++piece)
            for (size_t at; !piece->keyword && (at = piece->text.find(keyword.text)) != text.npos;)
            {
                pieces.insert(piece, {{piece->text.substr(0, at)}, {keyword.text, &keyword}});
                piece->text.remove_prefix(at + keyword.text.size());
            }

    for (const Piece& piece : pieces)
        if (piece.keyword)
            m_links[item.AddLink({.text = piece.keyword->text})] = piece.keyword;
        else
            item.AddText(piece.text, parseAddresses, parseTickets);
    return true;
}

const TTEXTKEYWORD* TextFilter::LookupLink(uint32_t linkId) const
{
    const auto found = m_links.find(linkId);
    return found == m_links.end() ? nullptr : found->second;
}
