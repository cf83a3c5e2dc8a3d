#pragma once

#include "Platform/Gui/IQVElement.h"

// The vertical scroll bar of its parent, which places its content by the bar's position. The bar is hidden
// while the whole content is in sight.
struct IQVScrollBar : ComExtension<IQVScrollBar, IQVControl>
{
    static constexpr GUID iid = "{F7BFE3DC-DE89-4AF6-8DB0-4C24C48CAB64}"_guid;

    IQVScrollBar();

    // The height of the whole content, and of the part that is seen at once.
    void SetRange(int32_t whole, int32_t seen);
    // A position beyond the content becomes the nearest one that can be reached.
    void SetScrollPos(int32_t pos);
    int32_t GetScrollPos() const { return m_pos; }

protected:
    void Draw(QVPainter& painter) override;
    bool Act(QVMessage& message) override;

private:
    RECT Thumb() const;

    int32_t m_whole = 0;
    int32_t m_seen = 0;
    int32_t m_pos = 0;
    int32_t m_grip = 0; // where the thumb is held
};
