#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/ViewSelection.h"

#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/RichFormat.h"

void CViewSelection::Collapse()
{
    for (auto [index, last] = std::minmax({m_anchor, m_end}); index >= 0 && index <= last; ++index)
        m_items[index].CollapseSelection();
    m_anchor = m_end = -1;
}

void CViewSelection::ExtendTo(int32_t end)
{
    if (m_anchor < 0)
        StartAt(end);
    if (end == m_end)
        return;
    const int32_t nearSide = end > m_anchor ? 0 : -1;
    const int32_t farSide = end > m_anchor ? -1 : 0;
    const auto [first, last] = std::minmax({m_anchor, end});
    for (auto [index, to] = std::minmax({m_end, end}); index <= to; ++index)
        if (CViewItemBase& item = m_items[index]; index < first || index > last)
            item.CollapseSelection();
        else
            item.SetSel(index == m_anchor ? item.GetSel().start : nearSide, farSide);
    m_end = end;
}

void CViewSelection::SelectAll()
{
    m_anchor = m_items.IsEmpty() ? -1 : 0;
    m_end = m_items.Count() - 1;
    for (const auto& item : m_items)
        item->SelectAll();
}

void CViewSelection::OnInserted(int32_t index)
{
    m_anchor += m_anchor >= index;
    m_end += m_end >= index;
}

void CViewSelection::OnRemoved(int32_t index, bool isDragging)
{
    if (IsOnly(index))
    {
        StartAt(isDragging && index < m_items.Count() ? index : -1);
        if (m_anchor >= 0)
            m_items[index].SetSel(0, 0);
        return;
    }
    // When an end of the selection is removed, the neighbour inside the selection becomes the end.
    const int32_t last = std::max(m_anchor, m_end);
    for (int32_t* const side : {&m_anchor, &m_end})
        *side -= *side > index || (*side == index && index == last);
}

int32_t CViewSelection::CountRuns() const
{
    int32_t count = 0;
    for (auto [index, last] = std::minmax({m_anchor, m_end}); index >= 0 && index <= last; ++index)
        count += m_items[index].GetSelCount();
    return count;
}

std::u16string CViewSelection::Join(std::u16string (CRichText::*part)() const,
                                    std::u16string_view between) const
{
    std::u16string all;
    for (auto [index, last] = std::minmax({m_anchor, m_end}); index >= 0 && index <= last; ++index)
    {
        const std::u16string next = (m_items[index].*part)();
        all.append(all.empty() || next.empty() ? u"" : between).append(next);
    }
    return all;
}

std::u16string CViewSelection::GetText() const { return Join(&CRichText::GetSelText, u"\r\n"); }

std::u16string CViewSelection::GetRichText() const
{
    const std::u16string elements = Join(&CRichText::GetSelRichFmt, RichFormat::TextElement(u"\r\n"));
    return elements.empty() ? elements : RichFormat::Document(RichFormat::polluxRoot, elements);
}
