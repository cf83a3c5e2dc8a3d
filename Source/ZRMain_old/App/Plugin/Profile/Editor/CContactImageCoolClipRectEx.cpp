#include "ZRMain_old/App/Plugin/Profile/Editor/CContactImageCoolClipRectEx.h"

#include "Platform/Graphics/Canvas.h"
#include "Platform/Gui/Dpi.h"

using namespace Util::QV::DPI;

namespace
{
constexpr uint32_t blue = 0xFF0A7CCA;
}

HRESULT CContactImageCoolClipRectEx::Create(IQVElement* parent, IKZData* data)
{
    SetFillParent(true);
    OnMessageOf(this, QVMsg::LeftDown, [this](QVMessage& press) { OnPress(PointOf(press)); });
    OnMessageOf(this, QVMsg::MouseMove, [this](QVMessage& move) { OnMove(PointOf(move)); });
    OnMessageOf(this, QVMsg::LeftUp,
                [this](QVMessage&)
                {
                    if (std::exchange(m_drag, std::nullopt))
                        Fire(DragEnded);
                });
    OnMessageOf(this, QVMsg::Cursor,
                [this](QVMessage& query)
                {
                    query.cursor = CursorAt(PointOf(query));
                    query.handled = true;
                });
    OnMessageOf(this, QVMsg::Paint, [this](QVMessage& message) { OnPaint(message.paint->GetCanvas()); });
    return IQVControl::Create(parent, data);
}

void CContactImageCoolClipRectEx::SetClipRect(const RECT& square)
{
    m_square = square;
    Redraw();
}

POINT CContactImageCoolClipRectEx::PointOf(const QVMessage& message) const
{
    const RECT place = GetScreenRect();
    return UnscalePOINT({message.point.x - place.left, message.point.y - place.top});
}

void CContactImageCoolClipRectEx::OnPress(POINT point)
{
    m_drag.reset();
    if (const auto* const handle = ClipSquare::HandleAt(point, m_square))
        m_drag = {handle, ClipSquare::AnchorOf(*handle, m_square)};
    else if (m_square.Contains(point))
        m_drag = {nullptr, point};
}

void CContactImageCoolClipRectEx::OnMove(POINT point)
{
    if (!m_drag)
        return;
    const SIZE area = GetSize();
    auto& [handle, anchor] = *m_drag;
    if (handle)
        SetClipRect(
            ClipSquare::Resize(m_square, *handle, anchor, point, area, m_smallest).value_or(m_square));
    else if (RECT{0, 0, area.cx, area.cy}.Contains(point))
    {
        SetClipRect(ClipSquare::Move(m_square, {point.x - anchor.x, point.y - anchor.y}, area));
        anchor = point;
    }
}

QVCursor CContactImageCoolClipRectEx::CursorAt(POINT point) const
{
    const auto* const handle = m_drag ? m_drag->handle : ClipSquare::HandleAt(point, m_square);
    return handle ? handle->cursor : m_square.Contains(point) ? QVCursor::Move : QVCursor::Arrow;
}

void CContactImageCoolClipRectEx::OnPaint(const CanvasPtr& canvas)
{
    if (m_square.Width() <= 0)
        return;
    DrawOutline(canvas, ScaleRECT(m_square), {blue, ScaleX(1)});
    for (const auto& handle : ClipSquare::handles)
        BlendRect(canvas, ScaleRECT(ClipSquare::PlaceOf(handle, m_square)), blue);
}
