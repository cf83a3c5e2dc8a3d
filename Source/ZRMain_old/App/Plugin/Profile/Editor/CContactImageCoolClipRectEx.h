#pragma once

#include "VUdod/Base/Ctrls/ControlBase.h"
#include "ZRMain_old/App/Plugin/Profile/Editor/ClipSquare.h"

// A square over a picture. The user moves it by its inside, and resizes it by its edges and eight handles.
class CContactImageCoolClipRectEx : public ControlBase<IQVControl>
{
public:
    static constexpr GUID clsid = "{378DED47-B843-4171-AF47-32E113D64681}"_guid;
    static constexpr uint32_t DragEnded = 101;

    // The control fills its parent.
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;

    void SetClipRect(const RECT& square);
    RECT GetClipRect() const { return m_square; }
    // Dragging keeps the square larger than that.
    void SetMinClipSize(SIZE size) { m_smallest = size; }

private:
    struct Drag
    {
        const ClipSquare::Handle* handle; // null while the square is moved
        POINT anchor;                     // the corner that stays, or where the pointer was
    };

    POINT PointOf(const QVMessage& message) const;
    void OnPress(POINT point);
    void OnMove(POINT point);
    QVCursor CursorAt(POINT point) const;
    void OnPaint(const CanvasPtr& canvas);

    RECT m_square;
    SIZE m_smallest;
    std::optional<Drag> m_drag;
};
