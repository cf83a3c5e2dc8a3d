#pragma once

#include "Platform/Core/Timer.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/BaseCtrl/DuiCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/UIBase/Canvas.h"
#include "ZRMain_old/App/Plugin/Chat/LXChatView/Utils/GifDrawPlus.h"

#include <array>

// A vertical scroll bar. The range is in pixels, of which as many are visible as the bar is high; widths and
// steps are in units. The bar tells its owner of every move by the user.
class CDuiScrollBar final : public CDuiCtrl
{
public:
    enum Style : uint32_t
    {
        WithUpArrow = 1,
        WithDownArrow = 2,
        WithTopButton = 8,
        WithBottomButton = 16 // also keeps a bar at its end when the range grows
    };
    // The first four can have pictures.
    enum Part : uint32_t
    {
        Track,
        Thumb,
        UpArrow,
        DownArrow,
        TopButton,
        BottomButton,
        Nothing
    };
    enum State : uint32_t
    {
        Normal,
        Hovered,
        Pressed
    };

    void SetStyle(uint32_t style) { m_style = style; }
    // How far one notch of the wheel scrolls.
    void SetLineStep(int32_t units) { m_lineStep = units; }
    void SetMargin(int32_t units) { m_margin = units; }
    // Once a picture is set, the bar is drawn from pictures only.
    bool SetImage(uint32_t part, uint32_t state, std::u16string_view path, const RECT& nineGrid);

    // The range starts at 0. True if the position has changed.
    bool SetRange(int32_t max);
    void SetPos(int32_t position);
    int32_t GetMax() const { return m_max; }
    int32_t GetPos() const { return std::min(m_position, LastPos()); }
    bool IsAtEnd() const { return m_position >= LastPos(); }
    bool IsTracking() const { return m_pressed == Thumb; }
    bool IsPressed() const { return m_pressed != Nothing; }
    // Empty for a part that the bar does not have.
    RECT GetPartRect(Part part) const;

    void OnLButtonDown(POINT point);
    void OnLButtonUp(POINT point);
    void OnMouseMove(POINT point);
    void OnMouseLeave();
    // False if the bar is already at the end towards which the wheel turns.
    bool OnMouseWheel(int32_t delta);
    void Draw(CCanvas& canvas) const;

private:
    struct Skin
    {
        CGifDrawPlus picture;
        RECT nineGrid;
    };

    int32_t LastPos() const { return std::max(0, m_max - GetRect().Height()); }
    RECT GetThumbRect() const;
    bool HasFixedThumb() const;
    Part PartAt(POINT point) const;
    State StateOf(Part part) const;
    void Hover(Part part);
    void Step();
    void Drag(int32_t distance);
    void MoveTo(int32_t position, Scroll code);
    void AskRepaint();
    void DrawPlain(CCanvas& canvas) const;

    uint32_t m_style = WithUpArrow | WithDownArrow;
    int32_t m_lineStep = 5;
    int32_t m_margin = 0;
    std::array<std::array<Skin, Pressed + 1>, DownArrow + 1> m_skins;
    bool m_isSkinned = false;

    int32_t m_max = 0;
    int32_t m_position = 0;
    int64_t m_wheelRest = 0; // in 120ths of a pixel

    Part m_hovered = Nothing;
    Part m_pressed = Nothing;
    POINT m_pressPoint;
    int32_t m_pressPosition = 0;
    bool m_pagesUp = false;
    CKZTimerCallbackPtr m_repeat{[this](uint32_t) { Step(); }};
};
