#pragma once

#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Private/Input.h"
#include "Platform/Gui/Private/TitleBar.h"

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
        Standard, // has a title bar; without an owner, it is in the task bar
        Popup,    // belongs to another window
        Tip       // never takes the input
    };

    // What happens to the window when the user turns to something else.
    enum class Leaving
    {
        Stays,
        Hides,
        Closes
    };

    explicit QVWindow(IQVWin& element);
    ~QVWindow();
    static QVWindow& Of(IQVWin& element) { return *element.m_window; }
    // All windows that exist, in order of creation.
    static const std::vector<QVWindow*>& All();

    QVNode& Root() const { return QVNode::Of(element); }

    // A window in a frame of another one is a part of that one's picture: then this is the other one.
    QVWindow& OnScreen() const;

    // --- Screen; in pixels

    void Show(bool activate);
    void ShowAt(POINT screen, bool activate = true);
    void Hide();
    // Also true while the window is minimised.
    bool IsShown() const;
    // True if the window is minimised, or one of its owners.
    bool IsMinimized() const;
    HWND Handle();
    QVSurface* Surface();
    POINT ScreenOrigin() const;
    POINT ToScreen(QPointF point) const;
    // To that place, or as near to it as the screen under `over` allows.
    void MoveInsideScreen(POINT screen, QPoint over);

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

    // --- Among other windows (WindowStack.cpp)

    void SetOwner(QVWindow* newOwner);
    // Also true if `other` is this window, or the window that this one is a part of.
    bool IsOwnedBy(const QVWindow& other) const;
    // Pop-ups hear of presses beside them, and may leave.
    static void TellPopups(const QVWindow* pressed, POINT screen);
    void OnActivated();
    void OnDeactivated();
    // Minimised, maximised or restored.
    void OnStateChanged();
    // Hides the pop-up, unless a listener keeps it open.
    void HidePopup();
    // Shows the window and returns when it is destroyed.
    int32_t RunModal();
    bool IsModal() const;
    // A modal run of another window keeps the input away from this one.
    bool IsBlocked() const;
    // The user has turned to a blocked window.
    static void BringModalForward();

    IQVWin& element;
    QVInput input{*this};
    QVTitleBar titleBar{*this};
    Kind kind = Kind::Popup;
    QVWindow* owner = nullptr;
    std::vector<ComPtr<IQVWin>> owned;
    // A shown window keeps itself alive.
    ComPtr<IQVWin> shown;
    std::u16string caption;
    SIZE smallest;         // in units
    bool hasPlace = false; // somebody has said where it goes
    bool admits = false;   // its modal run leaves the input to windows that are shown meanwhile
    int32_t result = 0;
    Leaving leaving = Leaving::Stays;

private:
    void Present();
    Qt::WindowFlags Flags() const;
    QSize PixelSize() const;
    void LimitSize();
    QImage& Target();

    // The window that this one is a part of, or else its owner.
    QVWindow* HostOrOwner() const;
    // The nearest window below this one that is on the screen. Tips do not count.
    QVWindow* ShownOwner() const;
    bool HasMinimizedOwner() const;
    // Gets the keys when this one goes: of those on the screen, the one that had them last.
    QVWindow* Predecessor() const;
    // The first window in the task bar that is not this one.
    QVWindow* MainWindow() const;
    void LeaveStack();
    // Hides the pop-ups that the user has left together with this window.
    void LeavePopups();
    bool IsAdmittedBy(const QVWindow& modal) const;

    QPointer<QVSurface> m_surface;
    QImage m_picture; // used while the surface has none to paint on
    const uchar* m_painted = nullptr;
    QRegion m_unpainted;
    // Every showing and every activation of a window gets the next number. A window keeps its last number of
    // each, and the number at which its modal run began.
    static inline uint64_t s_showings = 0;
    uint64_t m_shownAt = 0;
    uint64_t m_activatedAt = 0;
    uint64_t m_modalSince = 0;
    // Runs when the window has lost the input.
    CKZTimerCallbackPtr m_inputLost{[this](uint32_t) { LeavePopups(); }};
    bool m_isOpaque = false;
    // The window and the toolkit's widget follow each other's place. While one leads, the other does not
    // answer.
    bool m_leadsSurface = false;
    bool m_followsSurface = false;
};
