#pragma once

#include "Platform/Com/ComClass.h"
#include "Platform/Gui/Events.h"

struct IQVRichEdit;

// Something that stands in the text of a rich edit as one character, and draws itself. The edit holds it for
// as long as undo could bring it back. All sizes are pixels.
struct IQVRichObject : ComSelf<IQVRichObject>
{
    static constexpr GUID iid = "{B3E0A7C4-6D15-4F82-9A3B-58C1D27E4F90}"_guid;

    // Called only while the object is in sight.
    virtual void Draw(const CanvasPtr& canvas, const RECT& rect) = 0;
    virtual QVCursor GetCursor() const { return QVCursor::Default; }

    SIZE GetExtent() const { return m_extent; }
    void SetExtent(SIZE extent);
    // A hidden one keeps its position, and takes no room.
    bool IsHidden() const { return m_isHidden; }
    void SetHidden(bool hidden);
    // Repaints the object's own rectangle, and no more.
    void Redraw();

    // Null before it is inserted, and after the edit has let go of it.
    IQVRichEdit* GetContainer() const;

private:
    friend class QVRichField;

    class QVRichField* m_field = nullptr;
    SIZE m_extent{1, 1};
    bool m_isHidden = false;
};
