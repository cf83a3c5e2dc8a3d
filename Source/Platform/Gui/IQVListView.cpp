#include "Platform/Gui/IQVListView.h"

#include "Platform/Gui/Layout.h"
#include "Platform/Gui/Private/Node.h"

#include <algorithm>

void IQVListView::SetEventSink(IQVListViewSink* sink)
{
    m_sink = sink;
    Refresh();
}

void IQVListView::SetItemTemplate(std::u16string_view reference)
{
    m_template = reference;
    if (const auto sample = Util::QV::CreateElementByXtml(reference))
        m_rowHeight = std::max(1, sample->GetSize().cy);
    Refresh();
}

void IQVListView::SetItemCount(int32_t count)
{
    const size_t wanted = size_t(std::max(count, 0));
    BeginUpdate();
    for (size_t row = wanted; row < m_rows.size(); ++row)
        TakeFrame(m_rows[row]);
    m_rows.resize(wanted);
    if (m_rows.empty())
        for (const auto& frame : std::exchange(m_idleFrames, {}))
            frame->Destroy();
    Renumber(0);
    EndUpdate();
}

void IQVListView::InsertItem(int32_t row)
{
    const size_t place = std::min(size_t(std::max(row, 0)), m_rows.size());
    m_rows.insert(m_rows.begin() + ptrdiff_t(place), Row());
    Renumber(place);
}

void IQVListView::RemoveItem(int32_t row)
{
    if (size_t(row) >= m_rows.size())
        return;
    m_rows[size_t(row)].isRemoved = true;
    Renumber(size_t(row));
}

ComPtr<IQVFrame> IQVListView::GetItemFrame(int32_t row)
{
    if (size_t(row) >= m_rows.size())
        return nullptr;
    ShowRow(size_t(row));
    return size_t(row) < m_rows.size() ? m_rows[size_t(row)].frame : nullptr;
}

void IQVListView::Renumber(size_t first)
{
    for (size_t row = first; row < m_rows.size(); ++row)
        m_rows[row].isShown = false;
    Arrange();
}

// The sink may change the list, so each step looks at it anew.
void IQVListView::OnContentPlaced()
{
    const ComPtr<IQVListView> held = this;
    if (!m_sink || m_isShowing)
        return;
    m_isShowing = true;
    const auto nextWanted = [this]() -> std::optional<size_t>
    {
        for (auto [row, end] = SeenRows(); row < end; ++row)
            if (!m_rows[row].isShown)
                return row;
        return std::nullopt;
    };
    while (const auto row = nextWanted())
        ShowRow(*row);
    m_isShowing = false;
}

void IQVListView::ShowRow(size_t row)
{
    if (std::exchange(m_rows[row].isShown, true))
        return;
    if (!m_rows[row].frame)
        MakeFrame(row);
    if (row >= m_rows.size())
        return;
    if (const auto frame = m_rows[row].frame; frame && m_sink)
        Call(m_sink.Get(), &IQVListViewSink::OnShowRow, frame.Get(), int32_t(row));
}

void IQVListView::MakeFrame(size_t row)
{
    BeginUpdate();
    ComPtr<IQVFrame> frame;
    const bool isNew = m_idleFrames.empty();
    if (isNew)
        frame = Util::QV::CreateElementByXtml<IQVFrame>(m_template, this);
    else
    {
        frame = m_idleFrames.back();
        m_idleFrames.pop_back();
        frame->SetHidden(false);
    }
    m_rows[row].frame = frame;
    if (frame)
        Place(row);
    EndUpdate();
    if (isNew && frame && m_sink)
        Call(m_sink.Get(), &IQVListViewSink::OnCreateFrame, frame.Get());
}

// A sink fills each frame anew, so that any row can use it. Without a sink, the frame holds what its owner
// put there, and is destroyed with the row.
void IQVListView::TakeFrame(Row& row)
{
    const auto frame = std::exchange(row.frame, nullptr);
    row.isShown = false;
    if (!frame)
        return;
    if (!m_sink)
        return frame->Destroy();
    m_idleFrames.push_back(frame);
    frame->SetHidden(true);
}

int32_t IQVListView::MeasureContent()
{
    for (Row& row : m_rows)
        if (row.isRemoved)
            TakeFrame(row);
    std::erase_if(m_rows, [](const Row& row) { return row.isRemoved; });
    return GetItemCount() * m_rowHeight;
}

void IQVListView::PlaceContent(int32_t)
{
    const auto [first, end] = SeenRows();
    for (size_t row = 0; row < m_rows.size(); ++row)
    {
        if (!m_rows[row].frame)
            continue;
        if (m_sink && (row < first || row >= end))
            TakeFrame(m_rows[row]);
        else
            Place(row);
    }
}

std::pair<size_t, size_t> IQVListView::SeenRows() const
{
    const int32_t top = GetScrollPos();
    const auto end = size_t((top + GetSize().cy + m_rowHeight - 1) / m_rowHeight);
    return {size_t(top / m_rowHeight), std::min(end, m_rows.size())};
}

void IQVListView::Place(size_t row)
{
    const int32_t top = int32_t(row) * m_rowHeight - GetScrollPos();
    QVNode::Of(*m_rows[row].frame).Place({0, top, GetSize().cx, top + m_rowHeight});
}
