#pragma once

#include "Platform/Gui/IQVElement.h"

class QImage;

// Acts as a person at a window, with or without a display: what it does comes in as the events of the system
// do, and what it sees is the painted picture. Tests drive windows with it.
class GuiDriver
{
public:
    explicit GuiDriver(IQVWin* window);
    ~GuiDriver();

    // --- Pointer; an element is met in its middle

    void Move(IQVElement* element);
    void Move(POINT pixels);
    void Press(uint32_t button = QVMessage::LeftButton);
    void Release(uint32_t button = QVMessage::LeftButton);
    void Click(IQVElement* element);
    void RightClick(IQVElement* element);
    void DoubleClick(IQVElement* element);
    // Towards the person is negative.
    void Wheel(IQVElement* element, int32_t notches);
    void Click(std::u16string_view name) { Click(Find(name)); }

    // --- Keyboard

    void Type(std::u16string_view text);
    // With an input method: what is being composed, and what came of it.
    void Compose(std::u16string_view text) { SendComposed(text, {}); }
    void Commit(std::u16string_view text) { SendComposed({}, text); }
    // Where the input method shows its candidates, in pixels of the window.
    RECT GetCaret();
    // A Windows key code: Enter 13, Escape 27, Tab 9.
    void Key(uint32_t key, uint32_t flags = 0);

    // --- What is seen

    // An element by its name; a failure of the test when there is none.
    ComPtr<IQVElement> Find(std::u16string_view name);
    std::u16string GetText(std::u16string_view name);
    std::u16string GetTooltip() const;
    QVCursor GetCursor() const;
    // The window that was opened last over this one, a menu for instance; null when there is none.
    ComPtr<IQVWin> GetPopup() const;
    // All windows that it owns, hidden ones too, in the order in which they came.
    std::vector<ComPtr<IQVWin>> GetOwned() const;
    // Counts the widgets of the whole process: windows on the screen, and the toolkit's side of fields and
    // web pages.
    static size_t CountWidgets();
    // 0xAARRGGBB
    uint32_t GetPixel(POINT pixels);
    SIZE GetPictureSize();
    // Saves the window as a PNG file.
    bool Save(std::u16string_view path);
    // The window with all that is open over it.
    QImage Look();
    // With ROOM_PICTURES=folder in the environment, saves that picture there as NAME.png, or as NAME@150.png
    // at another density. Start the name with the feature's: "Gift-count-page".
    void LeavePicture(std::string_view name);
    static void LeavePicture(std::string_view name, const QImage& picture);

    // How long the person waits before each press, in milliseconds. A double click is quicker.
    uint64_t pause = 1000;

private:
    void SendPointer(int type, uint32_t button);
    void SendKey(int key, char16_t text, uint32_t flags);
    void SendComposed(std::u16string_view preedit, std::u16string_view committed);

    ComPtr<IQVWin> m_window;
    POINT m_pointer;
    uint32_t m_pressed = 0;
    static inline uint64_t s_time = 0;
};
