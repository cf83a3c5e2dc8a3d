#pragma once

#include "Platform/Gui/IQVListView.h"
#include "Platform/Gui/Listener.h"
#include "Platform/Gui/StandFor.h"

#include <map>

// A list view over a vector of entries, as a member of the page that shows it:
//
//     ZRRowList<ZRHand, ZRHandItem> m_hands;
//     …
//     m_hands.Init({.view = Find<IQVListView>(u"HandsList"),
//                   .frame = u"platformxtml:Hands.xml|ItemFrame",
//                   .prepare = [this](ZRHandItem& row) { row.SetPlugin(m_plugin.Lock()); },
//                   .bind = [](ZRHandItem& row, const ZRHand& hand, size_t) { row.Show(hand); },
//                   .whileEmpty = {Find(u"EmptyTip")}});
//     m_hands.SetEntries(hands);
//
// Only the rows in sight exist, and each is used again for other entries: `bind` sets all that a row shows.
// Without a row class the frame is the row, with the elements that its layout has.
template <class Entry, class Row = IQVFrame>
class ZRRowList
{
public:
    struct Plan
    {
        ComPtr<IQVListView> view;
        // The layout of the frame around a row; it says how high a row is.
        std::u16string_view frame;
        // For each new row, once: an object of the row class gets it before its `Create`.
        std::function<void(Row& row)> prepare;
        std::function<void(Row& row, const Entry& entry, size_t index)> bind;
        // Shown when there are no entries; until the first `SetEntries` they stay as the layout has them.
        // Null ones are skipped.
        std::vector<ComPtr<IQVElement>> whileEmpty;
    };

    ZRRowList() = default;
    ZRRowList(const ZRRowList&) = delete;
    ZRRowList& operator=(const ZRRowList&) = delete;

    // False without a view.
    bool Init(Plan plan)
    {
        m_plan = std::move(plan);
        if (!m_plan.view)
            return false;
        m_events->OnCreateFrame = [this](IQVFrame* frame) { AddRow(frame); };
        m_events->OnShowRow = [this](IQVFrame* frame, int32_t index) { ShowRow(frame, size_t(index)); };
        m_plan.view->SetItemTemplate(std::exchange(m_plan.frame, {}));
        m_plan.view->SetEventSink(m_events);
        return true;
    }

    // The list stays scrolled as it is, as far as the entries reach.
    void SetEntries(std::vector<Entry> entries)
    {
        m_entries = std::move(entries);
        for (const auto& element : m_plan.whileEmpty)
            if (element)
                element->SetHidden(!m_entries.empty());
        Refresh();
    }
    const std::vector<Entry>& GetEntries() const { return m_entries; }

    // Binds the rows in sight again, when something that they show has changed beside the entries.
    void Refresh()
    {
        if (m_plan.view)
            m_plan.view->SetItemCount(int32_t(m_entries.size()));
    }

private:
    void AddRow(IQVFrame* frame)
    {
        const ComPtr<Row> row = MakeRow(frame);
        if (!row)
            return;
        m_rows[frame] = row;
        m_listener.OnDestroyed(row, [this, frame] { m_rows.erase(frame); });
    }

    ComPtr<Row> MakeRow(IQVFrame* frame)
    {
        constexpr bool isFrame = std::same_as<Row, IQVFrame>;
        ComPtr<Row> row;
        if constexpr (isFrame)
            row = frame;
        else
            row = Make<Row>();
        if (m_plan.prepare)
            m_plan.prepare(*row);
        if (isFrame || SUCCEEDED(row->Create(frame, nullptr)))
            return row;
        row->Destroy();
        return nullptr;
    }

    void ShowRow(IQVFrame* frame, size_t index)
    {
        const auto found = m_rows.find(frame);
        if (found == m_rows.end() || index >= m_entries.size())
            return;
        StandFor(frame, SubjectOf(m_entries[index]));
        m_plan.bind(*ComPtr<Row>(found->second), m_entries[index], index);
    }

    // What a click on the entry's row is about. 0 for entries without a user or a text: their rows call
    // StandFor by themselves.
    static uint64_t SubjectOf(const Entry& entry)
    {
        if constexpr (requires { entry->GetUid(); })
            return entry->GetUid();
        else if constexpr (requires { entry.uid; })
            return entry.uid;
        else if constexpr (std::same_as<Entry, std::u16string>)
            return std::hash<Entry>()(entry);
        else
            return 0;
    }

    Plan m_plan;
    std::vector<Entry> m_entries;
    std::map<IQVFrame*, ComPtr<Row>> m_rows;
    SinkPtr<IQVListViewSink> m_events;
    QVListener m_listener;
};
