#pragma once

#include "Platform/Com/Event.h"
#include "Platform/Gui/IQVScrollView.h"

struct QVListViewState;

// The owner of a list builds its rows. Frames are used again for other rows.
struct IQVListViewSink final : EventSet<IQVListViewSink>
{
    static constexpr GUID iid = "{9BA31698-488F-4F8B-BA69-45A5470D51FF}"_guid;

    Event<IQVFrame*> OnCreateFrame;
    Event<IQVFrame*, int32_t /*row*/> OnShowRow;
};

// Rows of one height, of which only the visible ones exist.
struct IQVListView : ComExtension<IQVListView, IQVScrollView>
{
    static constexpr GUID iid = "{32EF1D42-E786-4CDF-AE9F-9726F6017820}"_guid;

    IQVListView();
    ~IQVListView() override;

    void SetEventSink(IQVListViewSink* sink);
    // The layout of a row's frame; it also says how high a row is.
    void SetItemTemplate(std::u16string_view reference);
    int32_t GetRowHeight() const;

    // Shows every visible row anew, also when the number stays.
    void SetItemCount(int32_t count);
    int32_t GetItemCount() const;
    void InsertItem(int32_t row);
    void RemoveItem(int32_t row);
    void Refresh();
    // The frame that shows the row, made when it is not visible.
    ComPtr<IQVFrame> GetItemFrame(int32_t row);

private:
    const std::unique_ptr<QVListViewState> m_list;
};
