#pragma once

#include "Platform/Gui/IQVElement.h"

class QVWindow;

// A window that hosts elements. The window is an element itself, and its place is on the screen.
//
// A window that is created with a parent belongs to that parent's window: it lies above it, is minimised
// with it, and goes with it. A window that was given no place opens centred over its owner.
struct IQVWin : ComExtension<IQVWin, IQVControl>
{
    static constexpr GUID iid = "{070D8469-C7A1-489A-ADCD-B234CE528731}"_guid;

    IQVWin();
    ~IQVWin() override;

    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // Ends a modal run with the result.
    bool Close(int32_t result = 0) override;

    void Show(bool activate = true);
    void Hide();
    bool IsShown() const;
    // Shows the window and returns after it has closed, with the result given to Close; 0 when its user
    // closed it. Meanwhile the loop goes on, and only this window and those that it owns take input. Without
    // an owner it belongs to the program's first window.
    int32_t ShowModal(IQVWin* owner = nullptr);
    void SetOwner(IQVWin* owner);
    ComPtr<IQVWin> GetOwner() const;

    // Over the owner, else on the screen; always inside the screen.
    void Centre();
    // Moves the top left corner to that point, or as near to it as the screen there allows.
    void MoveInsideScreen(POINT screen);
    // For the program's first window, before it is shown: centred, and no larger than the screen. Where even
    // its "minsize" is too large, the scale of all windows is lowered until that fits.
    void FitScreen();
    void Raise();
    void Activate();
    void Minimize();
    void Maximize();
    void Restore();
    bool IsMaximized() const;
    // The window follows the pointer as if it had been taken by its title bar. Only while a button that was
    // pressed in it is still down.
    void BeginDrag();

    void SetCaption(std::u16string_view text);
    std::u16string GetCaption() const;
    // The area by which the user can move the window.
    RECT GetCaptionRect() const;

    bool SetAttribute(std::string_view name, std::u16string_view value) override;

protected:
    bool Act(QVMessage& message) override;

private:
    friend class QVWindow;

    const std::unique_ptr<QVWindow> m_window;
};

// A small window that belongs to another one. With auto-hide, a press beside the pop-up or the loss of the
// input hides it (QVEvent::PopupHiding, PopupHidden), unless a listener refuses.
struct IQVPopupWin : ComExtension<IQVPopupWin, IQVWin>
{
    static constexpr GUID iid = "{4FF1A1C0-C91E-4322-A068-77DA38B1C3D4}"_guid;

    void SetAutoHide(bool hide);
};

// A window with a title bar. Its buttons "closebutton", "minimizebutton" and "maximizebutton" work by
// themselves.
struct IQVStandardWin : ComExtension<IQVStandardWin, IQVPopupWin>
{
    static constexpr GUID iid = "{5EF9D731-6286-480C-9084-7EED19371A70}"_guid;

    IQVStandardWin();
};
