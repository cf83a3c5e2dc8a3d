#pragma once

#include "Platform/Graphics/Texture.h"
#include "Platform/Gui/IQVWin.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/QVEventHelper.h"

struct TFACECELL
{
    int32_t number;
    std::u16string name;
    TexturePtr picture;
};

// The pop-up with all faces, twelve to a row. It stays open after a pick, for more faces. A press elsewhere
// closes it, except for the first press after a pick with Ctrl. Its window is built when it is first shown.
class CFaceSelWnd final : private IQVEventHandler
{
public:
    std::function<void(const TFACECELL& cell)> onSelectFace;

    ~CFaceSelWnd() { Destroy(); }

    // Shows the pop-up above the element, centred on the element's left edge.
    void Show(IQVElement* anchor);
    bool IsShown() const { return m_window && m_window->IsShown(); }
    void Hide();
    void Destroy();

private:
    bool Create(IQVElement* owner);
    void LoadFaces();
    bool IsKeptOpen();
    // -1 if there is no cell.
    int32_t CellAt(POINT point) const;
    void Hover(int32_t cell);

    void OnPaint(const CanvasPtr& canvas, const RECT& dirty) override;
    void OnMouseMove(uint32_t, POINT point) override { Hover(CellAt(point)); }
    void OnMouseLeave() override { Hover(-1); }
    void OnLButtonDown(uint32_t flags, POINT point) override;
    void OnLButtonUp(uint32_t flags, POINT) override { m_wasCtrlHeld = flags & QVMessage::Ctrl; }
    bool OnKeyDown(uint32_t key, uint32_t) override;

    ComPtr<IQVPopupWin> m_window;
    std::vector<TFACECELL> m_cells;
    int32_t m_hovered = -1;
    bool m_wasPick = false; // the last press picked a face
    bool m_wasCtrlHeld = false;
    QVEventHelper m_events;
    QVListener m_listener;
};
