#pragma once

#include "Platform/Gui/IQVListView.h"
#include "Server/Features/Audience/AudienceFeature.h"
#include "Tests/ZRMain_old/App/Plugin/VipSeats/SeatsTest.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatPlugin.h"
#include "ZRMain_old/App/Plugin/SpeakerList/ZRSpeakerListPlugin.h"
#include "ZRMain_old/App/Plugin/VisitorList/ZRVisitorListPlugin.h"
#include "ZRMain_old/App/Plugin/WealthList/ZRWeathListPlugin.h"

// The lists of visitors, speakers and wealth beside the seats and the chat.
class AudienceTest : public SeatsTest
{
protected:
    using Texts = std::vector<std::string>;

    AudienceTest()
        : SeatsTest(4, {PluginRow<ZRVipSeatsPlugin>(ZRPluginKey::VipSeats),
                        PluginRow<ZRProfilePlugin>(ZRPluginKey::Profile),
                        PluginRow<ZRWeathListPlugin>(ZRPluginKey::WeathList),
                        PluginRow<ZRChatPlugin>(ZRPluginKey::Chat),
                        PluginRow<ZRVisitorListPlugin>(ZRPluginKey::VisitorList),
                        PluginRow<ZRSpeakerListPlugin>(ZRPluginKey::SpeakerList)})
    {
    }

    // Named "P" and the uid, unless a name is given.
    Server::User& Bring(uint64_t uid, const std::string& name = {})
    {
        Server::User& user =
            roomServer.AddUser(uid, name.empty() ? "P" + std::to_string(uid) : name,
                               uid % 2 ? mavu::love::GENDER_MALE : mavu::love::GENDER_FEMALE);
        roomServer.Enter(user, serverRoom);
        return user;
    }

    // Scrolls to it.
    ComPtr<IQVElement> Row(std::u16string_view list, int32_t index)
    {
        const auto view = Find<IQVListView>(list);
        view->SetScrollPos(index * view->GetRowHeight());
        return view->GetItemFrame(index);
    }
    Texts Read(std::u16string_view list, const std::function<std::string(IQVElement& row)>& describe)
    {
        Texts rows;
        for (int32_t index = 0; index < Find<IQVListView>(list)->GetItemCount(); ++index)
            rows.push_back(describe(*Row(list, index)));
        return rows;
    }
    static std::string TextIn(IQVElement& row, std::u16string_view label)
    {
        return Util::Convert::Utf8FromWS(row.FindByName<IQVLabel>(label)->GetText());
    }
    // What comes up when the pointer rests there.
    std::string TipOf(IQVElement* element)
    {
        person.Move(POINT{1, 1});
        person.Move(element);
        Turn(501);
        return Util::Convert::Utf8FromWS(person.GetTooltip());
    }
    ComPtr<IQVElement> MenuItem(ZRUserAction action)
    {
        const auto menu = person.GetPopup();
        return menu ? menu->FindByName(Util::Text::FromNumber(uint32_t(action))) : nullptr;
    }

    // Name, and the tip of the row where it is marked.
    Texts Speakers()
    {
        return Read(u"SpeakerListView",
                    [this](IQVElement& row)
                    {
                        const bool isMarked = IsSeen(row.FindByName(u"illegal_background"));
                        return TextIn(row, u"name") + (isMarked ? " !" : "") + TipOf(row.FindByName(u"head"));
                    });
    }

    Server::AudienceFeature& audience = roomServer.Get<Server::AudienceFeature>();
};
