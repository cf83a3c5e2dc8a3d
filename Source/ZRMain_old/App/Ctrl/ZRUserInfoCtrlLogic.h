#pragma once

#include "ZRMain_old/App/Ctrl/ZRHeadCtrlHelper.h"

#include <optional>

// Shows a user, and follows the changes, in those of these elements that a control has: "head", "name",
// "age", "location", "trend", "popularity" and "giftCount".
class ZRUserInfoCtrlLogic
{
public:
    // What "head" shows for nobody.
    explicit ZRUserInfoCtrlLogic(std::u16string vacantPicture = {});

    // Null for nobody. The same user again changes nothing. The control must outlive this object.
    void SetUser(IQVElement* control, IZRUser* user);
    ComPtr<IZRUser> GetUser() const { return m_user; }

private:
    void ShowHead();
    void ShowTexts();

    const std::u16string m_vacantPicture;
    IQVElement* m_control = nullptr; // not counted: it owns this object
    ComPtr<IZRUser> m_user;
    std::optional<ZRHeadCtrlHelper> m_head;
    EventSink<IZRUserEvt> m_userEvents;
};
