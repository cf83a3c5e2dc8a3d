#pragma once

#include "Platform/Gui/IQVLabel.h"
#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

// Shows a user, and follows the changes, in those of these elements that a control has: "head", "name",
// "age", "location", "trend", "popularity" and "giftCount".
class ZRUserInfoCtrlLogic
{
public:
    // What "head" shows for nobody.
    explicit ZRUserInfoCtrlLogic(std::u16string vacantPicture = {});

    // Null for nobody. The same user again changes nothing.
    void SetUser(IQVElement* control, IZRUser* user);
    ComPtr<IZRUser> GetUser() const { return m_user; }

private:
    void ShowUser();
    void ShowHead();

    const std::u16string m_vacantPicture;
    ComPtr<IQVElement> m_control;
    ComPtr<IZRUser> m_user;
    std::unique_ptr<ZRHeadCtrlHelper> m_head;
    EventSink<IZRUserEvt> m_userEvents;
};
