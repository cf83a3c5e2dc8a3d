#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Gui/IQVScrollView.h"

// The owner of a list builds its rows. Frames are used again for other rows.
struct IQVListViewSink final : EventSet<IQVListViewSink>
{
    static constexpr GUID iid = "{9BA31698-488F-4F8B-BA69-45A5470D51FF}"_guid;

    Event<IQVFrame*> OnCreateFrame;
    Event<IQVFrame*, int32_t /*row*/> OnShowRow;
};

// A list of rows of one height. With a sink, only the visible rows have a frame. Without a sink, a row gets
// its frame when somebody asks for it, and keeps it.
struct IQVListView : ComExtension<IQVListView, IQVScrollView>
{
    static constexpr GUID iid = "{32EF1D42-E786-4CDF-AE9F-9726F6017820}"_guid;

    IQVListView() = default;

    void SetEventSink(IQVListViewSink* sink);
    // The layout of a row's frame; it also says how high a row is.
    void SetItemTemplate(std::u16string_view reference);
    int32_t GetRowHeight() const { return m_rowHeight; }

    // Shows every visible row anew, also when the number stays.
    void SetItemCount(int32_t count);
    int32_t GetItemCount() const { return int32_t(m_rows.size()); }
    void InsertItem(int32_t row);
    // Rows removed inside one update keep their numbers until its end.
    void RemoveItem(int32_t row);
    void Refresh() { SetItemCount(GetItemCount()); }
    // The frame that shows the row, made when there is none yet; null for a row that does not exist, and with
    // a sink for one out of sight.
    ComPtr<IQVFrame> GetItemFrame(int32_t row);

protected:
    int32_t MeasureContent() override;
    void PlaceContent(int32_t top) override;
    void OnContentPlaced() override;

private:
    struct Row
    {
        ComPtr<IQVFrame> frame;
        bool isShown = false; // the frame was filled for this row
        bool isRemoved = false;
    };

    // The rows in sight: the first, and the one after the last.
    std::pair<size_t, size_t> SeenRows() const;
    void Place(size_t row);
    void ShowRow(size_t row);
    void MakeFrame(size_t row);
    void TakeFrame(Row& row);
    // Call this when rows were inserted or removed at `first`: the numbers from there on mean other rows now.
    void Renumber(size_t first);

    ComPtr<IQVListViewSink> m_sink;
    std::u16string m_template;
    int32_t m_rowHeight = 1;
    std::vector<Row> m_rows;
    std::vector<ComPtr<IQVFrame>> m_idleFrames;
    bool m_isShowing = false;
};
