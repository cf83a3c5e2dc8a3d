#include "ZRMain_old/App/Plugin/Chat/FaceSelWnd.h"

#include "Platform/Core/Log.h"
#include "Platform/Core/Rects.h"
#include "Platform/Graphics/Canvas.h"
#include "Platform/Graphics/PictureFile.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Layout.h"
#include "Platform/Windows/System.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/ChatViewEx/RichImage/FaceMgrEx.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Colour.h"

using namespace Util::QV::DPI;

namespace
{
constexpr int32_t columns = 12;
constexpr int32_t rows = 7;
constexpr POINT origin{3, 3};
// Neighbours share the line between them.
constexpr int32_t pitch = 29;
constexpr int32_t padding = 3;
constexpr COLORREF lineColour = 0xF0F0F0;
constexpr COLORREF hoverColour = 0xCA7B00;

// In units.
RECT CellRect(int32_t cell)
{
    return RectAt({origin.x + cell % columns * pitch, origin.y + cell / columns * pitch},
                  {pitch + 1, pitch + 1});
}

// The frame's lines are a pixel wide at every density, and meet those of the cells beside it.
void DrawFrame(const CanvasPtr& canvas, int32_t cell, COLORREF colour)
{
    const RECT inside = ScaleRECT(InsetRect(CellRect(cell), {0, 0, 1, 1}));
    DrawOutline(canvas, InsetRect(inside, {0, 0, -1, -1}), {ToArgb(colour)});
}
} // namespace

// --- The window

bool CFaceSelWnd::Create(IQVElement* owner)
{
    m_window = Util::QV::CreateElementByXtml<IQVPopupWin>(u"platformxtml:Chat.xml|FaceSelWnd", owner);
    if (!m_window)
        return KZAssert(u"FALSE"), false;
    m_window->SetAutoHide(true);
    LoadFaces();
    m_events.Attach(m_window, this);
    m_listener.On(m_window, QVEvent::PopupHiding,
                  [this](IKZData* answer) { answer->Set("bCancelHide", IsKeptOpen()); });
    return true;
}

void CFaceSelWnd::LoadFaces()
{
    CFaceMgrEx faces;
    faces.LoadFaces();
    for (int32_t number = 0; size_t(number) < faces.GetCount() && m_cells.size() < columns * rows; ++number)
        if (const TFACE* const face = faces.FindFace(number); face && face->name != u"Sys_FreeGift")
        {
            PictureFile file = PictureFile::Load(face->path);
            file.frames.resize(std::min<size_t>(file.frames.size(), 1));
            file.Shrink({ScaleX(TFACE::size.cx), ScaleY(TFACE::size.cy)});
            m_cells.push_back({number, face->name, file.frames.empty() ? nullptr : file.frames[0].picture});
        }
}

void CFaceSelWnd::Show(IQVElement* anchor)
{
    constexpr int32_t gap = 6;
    if (!m_window && !Create(anchor->GetOwnerWin()))
        return;
    m_wasPick = m_wasCtrlHeld = false;
    Hover(-1);
    const RECT button = anchor->GetScreenRect();
    const SIZE size = m_window->GetSize();
    m_window->MoveInsideScreen({button.left - ScaleX(size.cx) / 2, button.top - ScaleY(size.cy + gap)});
    m_window->Show();
}

void CFaceSelWnd::Hide()
{
    if (m_window)
        m_window->Hide();
}

void CFaceSelWnd::Destroy()
{
    m_events.Detach();
    m_cells.clear();
    m_hovered = -1;
    if (const auto window = std::exchange(m_window, nullptr))
        window->Destroy();
}

// A pick gives the focus back to the room's window, but must not close the pop-up. The desktop may report the
// change of focus only when the pointer has left the pop-up.
bool CFaceSelWnd::IsKeptOpen()
{
    return m_wasPick || m_window->GetScreenRect().Contains(GetCursorPos()) ||
           std::exchange(m_wasCtrlHeld, false);
}

bool CFaceSelWnd::OnKeyDown(uint32_t key, uint32_t)
{
    if (key == QVKey::Escape)
        Hide();
    return key == QVKey::Escape;
}

// --- The grid

int32_t CFaceSelWnd::CellAt(POINT point) const
{
    const POINT units = UnscalePOINT(point);
    if (!RectAt(origin, {columns * pitch + 1, rows * pitch + 1}).Contains(units))
        return -1;
    const int32_t cell = (units.x - origin.x - 1) / pitch + (units.y - origin.y) / pitch * columns;
    return cell < std::ssize(m_cells) ? cell : -1;
}

void CFaceSelWnd::Hover(int32_t cell)
{
    if (cell == m_hovered)
        return;
    for (const int32_t changed : {std::exchange(m_hovered, cell), cell})
        if (changed >= 0)
            m_window->RedrawRect(UnitsAround(ScaleRECT(CellRect(changed))));
    m_window->SetTooltip(cell < 0 ? u"" : m_cells[cell].name);
}

void CFaceSelWnd::OnLButtonDown(uint32_t flags, POINT point)
{
    // A pop-up also hears of the presses beside it.
    m_wasPick = CellAt(point) >= 0;
    if (!m_wasPick)
        return;
    m_wasCtrlHeld = flags & QVMessage::Ctrl;
    Hover(CellAt(point));
    onSelectFace(TFACECELL(m_cells[m_hovered]));
}

void CFaceSelWnd::OnPaint(const CanvasPtr& canvas, const RECT& dirty)
{
    for (int32_t cell = 0; cell < std::ssize(m_cells); ++cell)
        if (const RECT rect = CellRect(cell); !IntersectRect(ScaleRECT(rect), dirty).IsEmpty())
        {
            const POINT corner{ScaleX(rect.left + padding), ScaleY(rect.top + padding)};
            DrawImage(canvas, m_cells[cell].picture,
                      RectAt(corner, {ScaleX(TFACE::size.cx), ScaleY(TFACE::size.cy)}));
            DrawFrame(canvas, cell, lineColour);
        }
    if (m_hovered >= 0)
        DrawFrame(canvas, m_hovered, hoverColour);
}
