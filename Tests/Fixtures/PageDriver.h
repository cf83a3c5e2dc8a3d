#pragma once

#include "Platform/Gui/IQVWebCtrl.h"

// Acts as a person at a real web page. Elements are named by CSS selectors. Every step waits, turning the
// loop, until the page is loaded and the element is there, and fails the test when that does not come. The
// clock stands still meanwhile.
//
//     PageDriver page(payWindow);
//     EXPECT_EQ(page.GetText("#balance"), "20");
//     page.Click("#amount30");
//     EXPECT_TRUE(page.Shows("#balance", "50"));
class PageDriver
{
public:
    // The web control, or an element with one in it.
    explicit PageDriver(IQVElement* around);

    bool WaitUntilLoaded();
    // With the mouse, in the element's middle and through the window, so that what covers it takes the click.
    // Returns when the page has handled the click.
    void Click(const std::string& selector);
    // As it is seen; of a field, its value.
    std::string GetText(const std::string& selector);
    // For what the page changes later: waits until the element's text holds this one.
    bool Shows(const std::string& selector, const std::string& text);
    // The value of a script as text; empty when the script fails or ends the page.
    std::string Run(const std::string& script);
    // Waits until the window shows the page as it is now.
    bool WaitUntilDrawn();
    // Takes a picture of the window once it shows the page as it is now; see GuiDriver.
    void LeavePicture(std::string_view name);

private:
    // Asks again and again, until the script has a value that holds the part. Nothing when the page goes, or
    // time runs out.
    std::optional<std::string> Await(const std::string& script, const std::string& part = "");
    // The point is in pixels.
    void ClickAt(POINT inPage);

    ComPtr<IQVWebCtrl> m_view;
};
