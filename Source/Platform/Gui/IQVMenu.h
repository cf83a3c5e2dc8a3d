#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVPanel.h"
#include "Platform/Gui/IQVWin.h"
#include "Platform/Gui/Listener.h"

struct IQVMenuItem : ComExtension<IQVMenuItem, IQVButton>
{
    static constexpr GUID iid = "{677B2006-E18E-4FE4-9122-727753B430CD}"_guid;

    IQVMenuItem();

    void SetTicked(bool ticked);

protected:
    void OnClick() override;
};

// A list of items at a place on the screen, until one is clicked or the user turns to something else. Nobody
// has to keep it:
//
//     auto menu = Make<IQVMenu>();
//     menu->AddItem(u"3", u"查看资料");
//     m_listener.On(menu, QVEvent::Click, [this](IKZData* data) { Do(data->GetText("name")); });
//     menu->Popup(cursor, owner);
struct IQVMenu : ComExtension<IQVMenu, IQVPopupWin>
{
    static constexpr GUID iid = "{99191728-BEDC-4D94-ADB2-B530E6CA691B}"_guid;

    IQVMenu();

    ComPtr<IQVMenuItem> AddItem(std::u16string_view name, std::u16string_view text);
    // Opens a menu without items, too. The menu closes when its owner is destroyed.
    void Popup(POINT screen, IQVElement* owner);

protected:
    bool Act(QVMessage& message) override;

private:
    const ComPtr<IQVPanel> m_items = Make<IQVPanel>();
    QVListener m_listener;
};
