#pragma once

#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/Clipboard.h"
#include "Server/Features/Chat/ChatFeature.h"
#include "Server/Features/Peerage/PeerageFeature.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "VUdod/Base/Util/Text.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatRichEdit.h"
#include "ZRMain_old/App/Plugin/Chat/ZRFloodGuard.h"

// The room with its chat, read as a person would: by copying, and by resting the pointer on things.
class ChatTest : public FeatureTest
{
protected:
    using Element = RoomChat::Element;
    using Texts = std::vector<std::string>;

    static constexpr uint32_t enter = 13, escape = 27, left = 37, ctrl = QVMessage::Ctrl;

    explicit ChatTest(FeatureSetup setup = {}) : FeatureTest(std::move(setup)) {}
    // Waits until the flood guard's lock is over, because it would also hold in the next test.
    ~ChatTest() override
    {
        Leave();
        Turn(ZRFloodGuard::lockTime);
        ZRFloodGuard::GetLockedSeconds();
    }

    void Open() { Enter(), AwaitChat(); }
    // Waits until the role holders are known, and what was said before has come.
    void AwaitChat()
    {
        Turn(1300);
        view = Find(u"ChatViewEx");
        input = Find<ZRChatRichEdit>(u"ChatInput");
        ASSERT_TRUE(view && input);
    }

    // --- Others

    // Somebody new, who is not in the room yet.
    Server::User& Invent(const std::string& name)
    {
        Server::User& user = roomServer.AddUser(++m_lastUid, name, mavu::love::GENDER_FEMALE);
        user.profile.set_avatar("woman");
        return user;
    }
    Server::User& Bring(Server::User& user) { return roomServer.Enter(user, serverRoom), Turn(), user; }
    Server::User& Bring(const std::string& name) { return Bring(Invent(name)); }
    Server::User& Ennoble(Server::User& user, uint32_t level, bool isLapsed = false)
    {
        roomServer.Get<Server::PeerageFeature>().SetSpent(user, Server::PeerageFeature::PriceOf(level),
                                                          isLapsed);
        return user;
    }
    void Say(Server::User& user, std::string_view line) { chat.Say(user, line), Turn(); }
    // Sends a message that the server's rules may forbid.
    void Deliver(const RoomChat::Message& message)
    {
        roomServer.Push(serverRoom, RoomChat::Said, RoomChat::Write(message));
        Turn();
    }
    void Describe(const std::string& description, uint32_t type = 3)
    {
        mavu::love::AnimationPush push;
        push.set_type(type);
        push.set_content(description);
        roomServer.Push(serverRoom, Push::Animation, push);
        Turn();
    }
    // So many that the view scrolls, and the newest line stands at its foot.
    void AddPrompts(int32_t count = 20)
    {
        for (int32_t number = 1; number <= count; ++number)
            chat.Prompt(me, std::to_string(number));
        Turn();
    }

    // --- The view

    // Row by row; a picture is a blank.
    Texts Rows()
    {
        const bool wasTyping = input->HasFocus();
        SetClipboardText(u"");
        view->SetFocus();
        person.Key('A', ctrl);
        person.Key('C', ctrl);
        if (wasTyping)
            input->SetFocus();
        Texts rows;
        for (const std::u16string& row : ZRUtil::Text::Split(GetClipboardText(), u"\r\n"))
            rows.push_back(Util::Convert::Utf8FromWS(row));
        return rows;
    }
    Texts LastRows(size_t count)
    {
        const Texts rows = Rows();
        return {rows.end() - std::min(count, rows.size()), rows.end()};
    }
    // In pixels of the window, for units from the view's bottom left corner.
    POINT AtFoot(int32_t x, int32_t above) const
    {
        const RECT place = view->GetRectInWindow();
        return {Util::QV::DPI::ScaleX(place.left + x), Util::QV::DPI::ScaleY(place.bottom - above)};
    }
    // In the row of the name, where the newest line has one row of text below it.
    POINT AtLastSender(int32_t x) const { return AtFoot(x, 38); }
    void Rest(POINT point) { person.Move(point), Turn(100); }
    void Click(POINT point, uint32_t button = QVMessage::LeftButton)
    {
        person.Move(point);
        person.Press(button);
        person.Release(button);
    }

    // Null unless it is shown.
    ComPtr<IQVWin> Shown(std::u16string_view name) const
    {
        for (const auto& owned : person.GetOwned())
            if (owned->GetName() == name && owned->IsShown())
                return owned;
        return nullptr;
    }
    // The caption that is up, or what the tip of a peerage says.
    std::string Tip()
    {
        const auto text = [](IQVElement* in, std::u16string_view name)
        { return Util::Convert::Utf8FromWS(in->FindByName<IQVLabel>(name)->GetText()); };
        if (const auto peerage = Find(u"PeeragesTipCtrl"); IsSeen(peerage))
            return text(peerage, u"peeragesName") + " " + text(peerage, u"payCount");
        return Shown(u"ChatTip") ? text(Shown(u"ChatTip"), u"text") : "";
    }

    // --- The picker

    static POINT AtFace(int32_t cell)
    {
        return {Util::QV::DPI::ScaleX(18 + cell % 12 * 29), Util::QV::DPI::ScaleY(18 + cell / 12 * 29)};
    }

    Server::ChatFeature& chat = roomServer.Get<Server::ChatFeature>();
    ComPtr<IQVElement> view;
    ComPtr<ZRChatRichEdit> input;

private:
    uint64_t m_lastUid = 7000;
};
