#pragma once

#include "Platform/Gui/IQVElement.h"

struct QVScrollBarState;
struct QVScrollViewState;

struct IQVScrollBar : ComExtension<IQVScrollBar, IQVControl>
{
    static constexpr GUID iid = "{F7BFE3DC-DE89-4AF6-8DB0-4C24C48CAB64}"_guid;

    IQVScrollBar();
    ~IQVScrollBar() override;

private:
    const std::unique_ptr<QVScrollBarState> m_bar;
};

// Shows a part of its content, which may be higher than itself.
struct IQVScrollView : ComExtension<IQVScrollView, IQVControl>
{
    static constexpr GUID iid = "{FF257ED0-78E6-49D6-93A4-AA46A1CF123D}"_guid;

    IQVScrollView();
    ~IQVScrollView() override;

    ComPtr<IQVScrollBar> GetScrollBar() const;
    // Kept within what can be reached.
    void SetScrollPos(int32_t y);
    int32_t GetScrollPos() const;

private:
    const std::unique_ptr<QVScrollViewState> m_view;
};
