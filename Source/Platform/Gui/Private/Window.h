#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Private/Input.h"

#include <QImage>
#include <QPointer>
#include <QRegion>

class QVSurface;

// What a window is on the screen: one picture, painted where it changed, and the events that come in.
class QVWindow
{
public:
    enum class Kind
    {
        Standard, // one of its own, in the task bar
        Popup,    // belongs to another window
        Tip       // never takes the input
    };

    // When the user turns to something else.
    enum class Leaving
    {
        Stays,
        Hides,
        Closes
    };

    explicit QVWindow(IQVWin& element);
    ~QVWindow();
    static QVWindow& Of(IQVWin& element) { return *element.m_window; }

    QVNode& Root() const { return QVNode::Of(element); }

    // A window in a frame of another one is a part of that one's picture: then this is the other one.
    QVWindow& OnScreen() const;

    // --- Screen; in pixels

    void Show(bool activate);
    // Moved as far as it takes to be on the screen.
    void ShowAt(POINT screen, bool activate = true);
    void Hide();
    bool IsShown() const;
    HWND Handle();
    QVSurface* Surface();
    POINT ScreenOrigin() const;
    POINT ToScreen(QPointF point) const;
    bool IsCaption(POINT screen) const;
    // The edges by which the user can size the window there.
    Qt::Edges EdgesAt(POINT screen) const;

    // --- For the elements

    // The root has a new place.
    void OnPlaced(const RECT& before);
    // … or the user gave the window one.
    void OnSurfacePlaced();
    // An area in units.
    void Update(const QRectF& area);
    // The window as it is seen, with the area, in pixels, painted anew …
    const QImage& Paint(QRegion area);
    // … or with all that waits.
    const QImage& Picture();
    void Forget(const QVNode& node);

    // --- Other windows

    // A modal run of another window keeps the input away from this one.
    bool IsBlocked() const;
    bool IsOwnedBy(const QVWindow& other) const;
    // Pop-ups hear of presses beside them, and may leave.
    static void TellPopups(const QVWindow* pressed, POINT screen);
    void OnDeactivated();
    // Unless a listener keeps it.
    void HidePopup();
    // Until the window is destroyed.
    int32_t RunModal();
    bool IsModal() const;

    IQVWin& element;
    QVInput input{*this};
    Kind kind = Kind::Popup;
    QVWindow* owner = nullptr;
    std::vector<ComPtr<IQVWin>> owned;
    // A shown window keeps itself alive.
    ComPtr<IQVWin> shown;
    std::u16string caption;
    int32_t captionHeight = 0;
    int32_t result = 0;
    Leaving leaving = Leaving::Stays;

private:
    void ServeButtons();
    QImage& Target();

    QVListener m_buttons;
    QPointer<QVSurface> m_surface;
    QImage m_picture; // while the screen has none
    const uchar* m_painted = nullptr;
    QRegion m_unpainted;
    bool m_isOpaque = false;
    bool m_isSizable = false;
    bool m_followsSurface = false;
};
