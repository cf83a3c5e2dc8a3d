#pragma once

#include "Platform/Gui/IQVElement.h"

// The vertical scroll bar of its parent, which arranges itself by it. While everything is seen there is none.
struct IQVScrollBar : ComExtension<IQVScrollBar, IQVControl>
{
    static constexpr GUID iid = "{F7BFE3DC-DE89-4AF6-8DB0-4C24C48CAB64}"_guid;

    IQVScrollBar();

    // How much there is, and how much is seen at once.
    void SetRange(int32_t whole, int32_t seen);
    // Kept within what can be reached.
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
