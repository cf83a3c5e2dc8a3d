#pragma once

#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/IQVWin.h"
#include "Tests/Fixtures/GuiDriver.h"

// Works the gifts' strip by clicks. An item is named by its gift's id, its count, or its seat's label.
//
//     GiftStrip strip{hostWindow, person};
//     strip.Choose(u"Gift", u"10");
//     strip.Choose(u"SendTo", u"5号");
//     person.Click(u"GiveAway");
struct GiftStrip
{
    // "Gift", "SendTo" or "Count"; other things in the room have these names too.
    ComPtr<IQVPushButton> Selector(std::u16string_view name) const
    {
        return window->FindByName(u"GiftCtrl")->FindByName<IQVPushButton>(name);
    }
    void Push(std::u16string_view selector) const { person.Click(Selector(selector)); }
    // Of the page that is shown; null when it has no such item, or none is shown.
    ComPtr<IQVElement> Item(std::u16string_view name) const
    {
        for (const auto page : {u"GiftListContainer", u"SendToList", u"CountList"})
            if (const auto found = window->FindByName(page); found && !found->IsHidden())
                return found->FindByName(name);
        return nullptr;
    }
    void Choose(std::u16string_view selector, std::u16string_view item) const
    {
        Push(selector);
        person.Click(Item(item));
    }

    ComPtr<IQVWin> window;
    GuiDriver& person;
};
