#include "Platform/Gui/Private/Desktop.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWindow>
#include <xcb/xcb.h>

namespace
{
// Null on other desktops than X, and without a display.
xcb_connection_t* Connection()
{
    const auto* const x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    return x11 ? x11->connection() : nullptr;
}

// A field of the server's reply; 0 without one.
template <class Reply>
uint32_t Take(Reply* reply, uint32_t Reply::*field)
{
    const std::unique_ptr<Reply, void (*)(void*)> owned(reply, std::free);
    return reply ? reply->*field : 0;
}

xcb_atom_t Atom(xcb_connection_t* x, std::string_view name)
{
    const auto request = xcb_intern_atom(x, false, uint16_t(name.size()), name.data());
    return Take(xcb_intern_atom_reply(x, request, nullptr), &xcb_intern_atom_reply_t::atom);
}

void AskWindowManager(xcb_connection_t* x, QWindow& window, std::string_view what,
                      xcb_client_message_data_t data)
{
    const xcb_client_message_event_t message{.response_type = XCB_CLIENT_MESSAGE,
                                             .format = 32,
                                             .window = xcb_window_t(window.winId()),
                                             .type = Atom(x, what),
                                             .data = data};
    const xcb_window_t root = Take(xcb_query_tree_reply(x, xcb_query_tree(x, message.window), nullptr),
                                   &xcb_query_tree_reply_t::root);
    xcb_send_event(x, false, root, XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                   reinterpret_cast<const char*>(&message));
    xcb_flush(x);
}
} // namespace

QRect QVDesktop::AreaAt(QPoint point)
{
    const QScreen* screen = QGuiApplication::screenAt(point);
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    return screen ? screen->availableGeometry() : QRect();
}

bool QVDesktop::BlendsWindows()
{
    xcb_connection_t* const x = Connection();
    if (!x)
        return true;
    const auto request = xcb_get_selection_owner(x, Atom(x, "_NET_WM_CM_S0"));
    return Take(xcb_get_selection_owner_reply(x, request, nullptr), &xcb_get_selection_owner_reply_t::owner);
}

void QVDesktop::MarkModal(QWindow& window)
{
    xcb_connection_t* const x = Connection();
    if (!x)
        return;
    const xcb_atom_t modal = Atom(x, "_NET_WM_STATE_MODAL");
    xcb_change_property(x, XCB_PROP_MODE_APPEND, window.winId(), Atom(x, "_NET_WM_STATE"), XCB_ATOM_ATOM, 32,
                        1, &modal);
}

void QVDesktop::UnmarkModal(QWindow& window)
{
    constexpr uint32_t remove = 0;
    if (xcb_connection_t* const x = Connection())
        AskWindowManager(x, window, "_NET_WM_STATE", {.data32 = {remove, Atom(x, "_NET_WM_STATE_MODAL")}});
}

void QVDesktop::CancelDrag(QWindow& window)
{
    constexpr uint32_t cancel = 11;
    if (xcb_connection_t* const x = Connection())
        AskWindowManager(x, window, "_NET_WM_MOVERESIZE", {.data32 = {0, 0, cancel}});
}
