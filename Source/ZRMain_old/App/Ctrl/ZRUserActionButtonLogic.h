#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Listener.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRUser.h"
#include "ZRMain_old/App/Include/IZRPlugin.h"

// A button of a control that does something about the user whom the control shows. Without a user it is
// hidden.
class ZRUserActionButtonLogic
{
public:
    explicit ZRUserActionButtonLogic(std::u16string buttonName) : m_buttonName(std::move(buttonName)) {}
    virtual ~ZRUserActionButtonLogic() = default;

    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    void SetUser(IQVElement* control, IZRUser* user);

protected:
    virtual void OnButtonClick(IZRPlugin* plugin, uint64_t uid) = 0;

private:
    const std::u16string m_buttonName;
    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IQVButton> m_button;
    ComPtr<IZRUser> m_user;
    QVListener m_listener;
};

// Opens the user's profile card.
class ZRUserInfoCardButtonLogic final : public ZRUserActionButtonLogic
{
public:
    using ZRUserActionButtonLogic::ZRUserActionButtonLogic;

private:
    void OnButtonClick(IZRPlugin* plugin, uint64_t uid) override;
};

// Says that private chat is closed for an upgrade.
class ZRUserInfoSendPMButtonLogic final : public ZRUserActionButtonLogic
{
public:
    using ZRUserActionButtonLogic::ZRUserActionButtonLogic;

private:
    void OnButtonClick(IZRPlugin* plugin, uint64_t uid) override;
};
