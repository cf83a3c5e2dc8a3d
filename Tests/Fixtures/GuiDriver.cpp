#include "Tests/Fixtures/GuiDriver.h"

#include "Platform/Core/Clock.h"
#include "Platform/Core/Text.h"
#include "Platform/Graphics/ScreenDpi.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Gui/Private/HostedWidget.h"
#include "Platform/Gui/Private/Surface.h"
#include "Platform/Gui/Private/Window.h"
#include "Platform/Windows/System.h"

#include <QApplication>
#include <QDir>
#include <QMouseEvent>
#include <QPainter>
#include <QWheelEvent>
#include <gtest/gtest.h>

namespace
{
constexpr std::pair<uint32_t, Qt::Key> namedKeys[] = {{QVKey::Backspace, Qt::Key_Backspace},
                                                      {QVKey::Tab, Qt::Key_Tab},
                                                      {QVKey::Return, Qt::Key_Return},
                                                      {QVKey::Escape, Qt::Key_Escape},
                                                      {QVKey::PageUp, Qt::Key_PageUp},
                                                      {QVKey::PageDown, Qt::Key_PageDown},
                                                      {QVKey::End, Qt::Key_End},
                                                      {QVKey::Home, Qt::Key_Home},
                                                      {QVKey::Left, Qt::Key_Left},
                                                      {QVKey::Up, Qt::Key_Up},
                                                      {QVKey::Right, Qt::Key_Right},
                                                      {QVKey::Down, Qt::Key_Down},
                                                      {QVKey::Delete, Qt::Key_Delete}};

Qt::MouseButtons ButtonsOf(uint32_t flags)
{
    constexpr uint32_t middle = 16; // the number that Windows has for it; elements do not know this button
    return (flags & QVMessage::LeftButton ? Qt::LeftButton : Qt::NoButton) |
           (flags & QVMessage::RightButton ? Qt::RightButton : Qt::NoButton) |
           (flags & middle ? Qt::MiddleButton : Qt::NoButton);
}

Qt::KeyboardModifiers ModifiersOf(uint32_t flags)
{
    return (flags & QVMessage::Shift ? Qt::ShiftModifier : Qt::NoModifier) |
           (flags & QVMessage::Ctrl ? Qt::ControlModifier : Qt::NoModifier);
}

// The window and those over it, from far to near, each with its place on the screen.
void CollectPictures(QVWindow& window, std::vector<std::pair<QPoint, QImage>>& pictures)
{
    const POINT origin = window.ScreenOrigin();
    if (&window.OnScreen() == &window)
        pictures.emplace_back(QPoint(origin.x, origin.y), window.Picture());
    for (const auto& other : window.owned)
        if (QVWindow::Of(*other).IsShown())
            CollectPictures(QVWindow::Of(*other), pictures);
}

// Lets whatever has just changed in the element count as if it had been there for long.
void Settle(QVNode& node)
{
    QVInput::NoteGone({});
    node.changes = {};
    for (const auto& child : node.children.All())
        Settle(QVNode::Of(*child));
}

// The widget that the toolkit gives the keys to.
QWidget* FocusOf(IQVWin& window)
{
    QVSurface* const surface = QVWindow::Of(window).Surface();
    if (!surface)
        return nullptr;
    // Text fields move to their places when the window is painted, and a person types only after that.
    QVHostedWidget::PlaceAll(*surface);
    return surface->focusWidget();
}
} // namespace

GuiDriver::GuiDriver(IQVWin* window) : m_window(window) {}
GuiDriver::~GuiDriver() = default;

void GuiDriver::SendPointer(int type, uint32_t button)
{
    QWidget* const surface = QVWindow::Of(*m_window).Surface();
    if (!surface)
        return;
    const QPointF point(m_pointer.x, m_pointer.y);
    PretendCursorPos(QVWindow::Of(*m_window).OnScreen().ToScreen(point));
    QMouseEvent event(QEvent::Type(type), point, surface->mapToGlobal(point),
                      Qt::MouseButton(int(ButtonsOf(button))), ButtonsOf(m_pressed), Qt::NoModifier);
    event.setTimestamp(Clock::Now64() + s_time);
    QApplication::sendEvent(surface, &event);
}

void GuiDriver::Move(POINT pixels)
{
    m_pointer = pixels;
    SendPointer(QEvent::MouseMove, 0);
}
void GuiDriver::Move(IQVElement* element)
{
    if (!element)
        return;
    const RECT place = element->GetScreenRect();
    const POINT origin = QVWindow::Of(*m_window).ScreenOrigin();
    Move(POINT{(place.left + place.right) / 2 - origin.x, (place.top + place.bottom) / 2 - origin.y});
}
void GuiDriver::Press(uint32_t button)
{
    s_time += pause;
    if (pause > reactionTime)
        Settle(QVWindow::Of(*m_window).OnScreen().Root());
    m_pressed |= button;
    SendPointer(QEvent::MouseButtonPress, button);
}
void GuiDriver::Release(uint32_t button)
{
    m_pressed &= ~button;
    SendPointer(QEvent::MouseButtonRelease, button);
}
void GuiDriver::Click(IQVElement* element)
{
    Move(element);
    Press();
    Release();
}
void GuiDriver::RightClick(IQVElement* element)
{
    Move(element);
    Press(QVMessage::RightButton);
    Release(QVMessage::RightButton);
}
void GuiDriver::DoubleClick(IQVElement* element)
{
    Click(element);
    // By now another window may lie under the pointer.
    const POINT pointer = QVWindow::Of(*m_window).ToScreen(QPointF(m_pointer.x, m_pointer.y));
    const auto popup = GetPopup();
    const bool isOver = popup && popup->IsShown() && popup->GetScreenRect().Contains(pointer);
    GuiDriver hand(isOver ? popup.Get() : m_window.Get());
    const RECT window = (isOver ? popup : m_window)->GetScreenRect();
    hand.m_pointer = {pointer.x - window.left, pointer.y - window.top};
    hand.m_pressed = QVMessage::LeftButton;
    hand.SendPointer(QEvent::MouseButtonDblClick, QVMessage::LeftButton);
    hand.Release();
}

void GuiDriver::Wheel(IQVElement* element, int32_t notches)
{
    Move(element);
    QWidget* const surface = QVWindow::Of(*m_window).Surface();
    const QPointF point(m_pointer.x, m_pointer.y);
    QWheelEvent event(point, surface->mapToGlobal(point), {}, QPoint(0, notches * 120), Qt::NoButton,
                      Qt::NoModifier, Qt::NoScrollPhase, false);
    QApplication::sendEvent(surface, &event);
}

void GuiDriver::Type(std::u16string_view text)
{
    for (const char16_t c : text)
        SendKey(c < 128 ? QChar(c).toUpper().unicode() : int(Qt::Key_unknown), c, 0);
}
void GuiDriver::Key(uint32_t key, uint32_t flags)
{
    if (key == QVKey::Tab && flags & QVMessage::Shift)
        return SendKey(Qt::Key_Backtab, 0, flags);
    for (const auto& [code, named] : namedKeys)
        if (code == key)
            return SendKey(named, key == QVKey::Return ? u'\r' : 0, flags);
    SendKey(int(key), 0, flags);
}
void GuiDriver::SendKey(int key, char16_t text, uint32_t flags)
{
    if (pause > reactionTime)
        Settle(QVWindow::Of(*m_window).OnScreen().Root());
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease})
        if (QWidget* const target = FocusOf(*m_window))
        {
            QKeyEvent event(type, key, ModifiersOf(flags), text ? QString(QChar(text)) : QString());
            QApplication::sendEvent(target, &event);
        }
}

void GuiDriver::SendComposed(std::u16string_view preedit, std::u16string_view committed)
{
    QInputMethodEvent event(QStringView(preedit).toString(), {});
    event.setCommitString(QStringView(committed).toString());
    if (QWidget* const target = FocusOf(*m_window))
        QApplication::sendEvent(target, &event);
}
RECT GuiDriver::GetCaret()
{
    QInputMethodQueryEvent event(Qt::ImEnabled | Qt::ImCursorRectangle);
    QWidget* const target = FocusOf(*m_window);
    if (target)
        QApplication::sendEvent(target, &event);
    if (!event.value(Qt::ImEnabled).toBool())
        return {};
    const QRect inField = event.value(Qt::ImCursorRectangle).toRect();
    const QRect caret(target->mapTo(target->window(), inField.topLeft()), inField.size());
    return {caret.left(), caret.top(), caret.left() + caret.width(), caret.top() + caret.height()};
}

ComPtr<IQVElement> GuiDriver::Find(std::u16string_view name)
{
    const auto element = m_window->FindByName(name);
    EXPECT_TRUE(element) << "no element " << Util::Convert::Utf8FromWS(name);
    return element;
}
std::u16string GuiDriver::GetText(std::u16string_view name)
{
    const auto text = Query<IQVText>(Find(name));
    return text ? text->GetText() : std::u16string();
}
std::u16string GuiDriver::GetTooltip() const
{
    const auto& tip = QVWindow::Of(*m_window).input.Tooltip();
    const auto text = tip ? Query<IQVText>(tip->GetChildren().front()) : nullptr;
    return text ? text->GetText() : std::u16string();
}
QVCursor GuiDriver::GetCursor() const { return QVWindow::Of(*m_window).input.Cursor(); }
ComPtr<IQVWin> GuiDriver::GetPopup() const
{
    const auto& owned = QVWindow::Of(*m_window).owned;
    return owned.empty() ? nullptr : owned.back();
}

std::vector<ComPtr<IQVWin>> GuiDriver::GetOwned() const { return QVWindow::Of(*m_window).owned; }
size_t GuiDriver::CountWidgets() { return size_t(QApplication::topLevelWidgets().size()); }

uint32_t GuiDriver::GetPixel(POINT pixels)
{
    return QVWindow::Of(*m_window).Picture().pixel(pixels.x, pixels.y);
}
SIZE GuiDriver::GetPictureSize()
{
    const QSize size = QVWindow::Of(*m_window).Picture().size();
    return {size.width(), size.height()};
}
bool GuiDriver::Save(std::u16string_view path)
{
    return QVWindow::Of(*m_window).Picture().save(QString::fromStdU16String(std::u16string(path)), "PNG");
}

QImage GuiDriver::Look()
{
    std::vector<std::pair<QPoint, QImage>> pictures;
    CollectPictures(QVWindow::Of(*m_window).OnScreen(), pictures);
    QRect all;
    for (const auto& [place, picture] : pictures)
        all |= picture.rect().translated(place);
    QImage sheet(all.size(), QImage::Format_RGB32);
    sheet.fill(Qt::darkGray);
    QPainter painter(&sheet);
    for (const auto& [place, picture] : pictures)
        painter.drawImage(place - all.topLeft(), picture);
    return sheet;
}

void GuiDriver::LeavePicture(std::string_view name) { LeavePicture(name, Look()); }
void GuiDriver::LeavePicture(std::string_view name, const QImage& picture)
{
    if (qEnvironmentVariableIsEmpty("ROOM_PICTURES"))
        return;
    const int32_t percent = MulDiv(ScreenDpi().cx, 100, 96);
    const std::string density = percent == 100 ? "" : "@" + std::to_string(percent);
    const QFileInfo file(qEnvironmentVariable("ROOM_PICTURES"),
                         QString::fromStdString(std::string(name) + density + ".png"));
    EXPECT_TRUE(QDir().mkpath(file.absolutePath()) && picture.save(file.filePath()))
        << name << " cannot be written into ROOM_PICTURES";
}
