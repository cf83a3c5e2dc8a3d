#pragma once

#include "ZRMain_old/App/Ctrl/WebView/ZRPageWindow.h"

// The window of a page that another page has opened, such as that of a payment. It can call nothing in the
// room, and goes with the page that opened it.
class ZROpenedWindow final : public ZRPageWindow
{
public:
    // The view for the page, with which the window comes into sight. Null when it cannot be built.
    ComPtr<IQVWebCtrl> Build(IQVElement* opener);
};
