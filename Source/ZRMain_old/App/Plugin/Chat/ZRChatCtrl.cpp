#include "ZRMain_old/App/Plugin/Chat/ZRChatCtrl.h"

#include "Platform/Core/Clusters.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/Keys.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/push.pb.h"
#include "ZRMain_old/App/Plugin/Chat/ZRPrivateMessageCtrl.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using mavu::love::ChatPromptPush;
using mavu::love::FavaorPush;
using Util::Convert::WSFromUtf8;

namespace
{
// The beginning of the message's first text; nothing if there is no text.
std::optional<std::u16string> MakeMessagePreview(IZRMessage& message)
{
    constexpr size_t shown = 3;
    for (uint32_t index = 0; index < message.GetElementCount(); ++index)
        if (const auto element = Query<IZRTextElement>(message.GetElement(index)))
        {
            const std::u16string text = element->GetText();
            const auto characters = Util::Text::SplitClusters(text);
            if (characters.size() <= shown)
                return text;
            return std::u16string(text.data(), characters[shown].data()) + KZLoadString(u"EndEclipse");
        }
    return std::nullopt;
}
} // namespace

// --- Life

HRESULT ZRChatCtrl::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:Chat.xml|ChatCtrl", parent)))
        return E_FAIL;
    const auto faceButton = Find(u"selectface");
    m_sendButton = Find(u"send");
    m_tooLongTip = Find(u"TooLongMsgFrame");
    m_input = Make<ZRChatRichEdit>();
    if (!faceButton || !m_sendButton || !m_tooLongTip || FAILED(m_input->Create(Find(u"input"))))
        return E_FAIL;
    CreateView(Find(u"output"));
    Make<ZRPrivateMessageCtrl>()->Create(Find(u"private_message"));

    FollowInput();
    m_sendButton->SetEnabled(false);
    On(m_sendButton, QVEvent::Click, [this] { Send(), m_input->SetFocus(); });
    On(faceButton, QVEvent::Click, [this](IQVElement* button, IKZData*) { m_picker.Show(button); });
    m_picker.onSelectFace = [this](const TFACECELL& cell) { OnSelectFace(cell); };
    Listen();
    return S_OK;
}

void ZRChatCtrl::FollowInput()
{
    On(m_input, QVEvent::RichEditNotify, [this](IKZData* notice) { OnInputNotify(*notice); });
    OnMessageOf(m_input, QVMsg::KeyTyped, [this](QVMessage& message) { OnInputKey(message); });
    // The window uses the KeyDown of Escape, so that no KeyTyped would follow.
    OnMessageOf(m_input, QVMsg::KeyDown,
                [this](QVMessage& message)
                {
                    message.handled = ChooseByKey(message.key);
                    if (!message.handled && message.key == QVKey::Escape)
                        m_picker.Hide();
                });
}

void ZRChatCtrl::CreateView(IQVElement* frame)
{
    constexpr int32_t keptLines = 100;
    m_view.SetTimerPaint(false);
    m_view.SetViewRect({});
    m_view.SetMargins({10, 0, 0, 0});
    m_view.SetMaxItem(keptLines);
    m_view.Create(frame);
    m_view.SetPlugin(m_plugin.Lock());
    m_view.SetRoom(ZRAppUtil::GetRoom(m_plugin.Lock()));
}

void ZRChatCtrl::Listen()
{
    m_sendResults->OnCallback = [this](uint32_t code, IZRMessage* message) { OnSent(code, message); };
    m_messages->OnMessageRecv = [this](IZRMessage* message) { OnMessageRecv(message); };
    m_messages->OnMessageArrayRecv = [this](IKZArray* messages)
    {
        if (messages)
            OnMessageArrayRecv(*messages);
    };
    if (const auto core = ZRUtil::Core::GetCore())
        core->GetConversationMgr()->AddNewMessageSink(m_messages);

    m_pushes.On(Push::ChatPrompt,
                [this](const ChatPromptPush& push) { m_view.AddPrompt(WSFromUtf8(push.text())); });
    m_pushes.On(Push::FavorRoom, [this](const FavaorPush& push) { OnPersonalPrompt(push); });

    m_gifts->OnPushGift = [this](const ZRPushedGift& gift)
    {
        if (gift.giftId == FreeFlowerGiftId)
            m_view.AddGiftMessage(gift.sender, gift.receiver, gift.num);
    };
    const auto gifts = Util::Core::GetService<IZRGift>();
    if (!gifts)
        KZAssert(u"pGift");
    m_gifts.SetEvtSrc(gifts);
}

void ZRChatCtrl::OnDestroy()
{
    m_view.SetRoom(nullptr);
    m_picker.Destroy();
}

HRESULT ZRChatCtrl::SetRoomId(uint64_t roomId)
{
    if (m_pConv)
    {
        KZAssert(u"(m_pConv==0)");
        Util::Log::Write(Util::Log::Failure, u"ZRCore", u"m_pConv Recreate.");
        return E_FAIL;
    }
    m_pConv = ZRUtil::Core::GetConversation(roomId, IZRConversationMgr::RoomChat);
    return S_OK;
}

HRESULT ZRChatCtrl::OpenPrivateChat(uint64_t, std::u16string_view) { return RefusePrivateChat(); }

// --- Typing

void ZRChatCtrl::OnInputKey(QVMessage& message)
{
    if (message.key != QVKey::Return)
        return;
    message.handled = true;
    if (!m_input->IsComposing())
        Send();
}

void ZRChatCtrl::OnInputNotify(const IKZData& notice)
{
    const auto what = notice.GetNumber<uint32_t>("dwNotify");
    if (what == IQVRichEdit::Typing && notice.GetNumber<int32_t>("dwParam") > m_input->GetRoom())
        ShowTooLong();
    if (what != IQVRichEdit::TextChanged)
        return;
    // A click on the button decides what is being composed, and sends it.
    m_sendButton->SetEnabled(m_input->GetLength() > 0 || m_input->IsComposing());
    TrackMention();
}

void ZRChatCtrl::TrackMention()
{
    m_mention = m_input->GetMentionKey();
    if (m_mention && !m_mention->key.empty())
        SearchAtPeer(m_mention->key);
    else if (m_candidates)
        m_candidates->HideList();
}

bool ZRChatCtrl::ChooseByKey(uint32_t key)
{
    const auto marked = m_candidates && !m_input->IsComposing() ? m_candidates->GetMarked() : nullptr;
    if (!marked)
        return false;
    switch (key)
    {
    case QVKey::Return:
    case QVKey::Tab: InsertAtPeer(marked->GetUid(), marked->GetNick()); return true;
    case QVKey::Up: m_candidates->MoveMark(-1); return true;
    case QVKey::Down: m_candidates->MoveMark(1); return true;
    case QVKey::Escape: m_candidates->HideList(); return true;
    default: return false;
    }
}

HRESULT ZRChatCtrl::SearchAtPeer(std::u16string_view key)
{
    if (!m_candidates)
    {
        const auto list = Make<ZRAtPeerListCtrl>();
        list->SetPlugin(m_plugin.Lock());
        if (FAILED(list->Create(Find(u"atPeerListFrame"))))
            return list->Destroy(), E_FAIL;
        m_candidates = list;
    }
    return m_candidates->SearchByNick(key);
}

HRESULT ZRChatCtrl::InsertAtPeer(uint64_t uid, std::u16string_view nick)
{
    if (!m_input->InsertMention(uid, nick, std::exchange(m_mention, std::nullopt)))
        ShowTooLong();
    if (m_candidates)
        m_candidates->HideList();
    m_input->SetFocus();
    return S_OK;
}

void ZRChatCtrl::OnSelectFace(const TFACECELL& cell)
{
    m_input->InsertSysFace(cell.number);
    if (m_input->GetLength() >= m_input->GetLimit())
        ShowTooLong();
    m_input->SetFocus();
    GetOwnerWin()->Activate();
}

void ZRChatCtrl::ShowTooLong()
{
    constexpr uint64_t shownFor = 1000;
    m_tooLongTip->SetHidden(false);
    m_tipTimer.SetTimeout(shownFor);
}

// --- Sending

void ZRChatCtrl::Send()
{
    const auto message = m_input->GetMessage();
    if (!message)
        return;
    // Scrolls to the end, so that the user sees the own message, or the reason why it is not sent.
    m_view.SetScrollLock(false);
    if (!m_pConv)
        return m_view.AddPrompt(KZLoadString(u"NetWorkNoTextErrorMsg"));
    if (const uint64_t seconds = m_flood.GetLockedSeconds())
        return PromptTooOften(seconds);
    m_typed[message] = m_input->GetContent();
    m_input->Clear();
    m_pConv->Send(message, m_sendResults);
    m_view.AddChatMessage(*message);
    if (m_flood.CountMessage())
        PromptTooOften(ZRFloodGuard::lockTime / 1000);
}

void ZRChatCtrl::PromptTooOften(uint64_t seconds)
{
    m_view.AddPrompt(FormatNamed(KZLoadString(u"TooOftenMsg"), {{u"LASTTIME", seconds}}));
}

void ZRChatCtrl::OnSent(uint32_t code, IZRMessage* message)
{
    const auto typed = m_typed.extract(message);
    const bool isMuted = code == ErrorCode::ChatMuted;
    if (!message || (!isMuted && code != ErrorCode::ChatNetworkError))
        return;
    m_view.SetScrollLock(false);
    if (const auto preview = MakeMessagePreview(*message))
        m_view.AddPrompt(FormatNamed(KZLoadString(isMuted ? u"JinyanErrorMsg" : u"NetWorkErrorMsg"),
                                     {{u"MSG", *preview}}));
    else
        m_view.AddPrompt(KZLoadString(isMuted ? u"JinyanNoTextErrorMsg" : u"NetWorkNoTextErrorMsg"));
    // A message that was refused goes back into the input. After a network failure it does not, since others
    // may have read it all the same.
    if (!isMuted || !typed || m_input->GetLength() != 0 || m_input->IsComposing())
        return;
    m_input->PutBack(typed.mapped());
    // Nobody is typing the mention that may stand at the end.
    if (m_candidates)
        m_candidates->HideList();
}

// --- Receiving

// Skips the user's own messages, which were shown when they were sent.
void ZRChatCtrl::OnMessageRecv(IZRMessage* message)
{
    const auto received = Make<ZRChatMessage>();
    if (SUCCEEDED(received->Attach(message)) && !ZRUtil::Core::IsSelf(received->GetSenderUid()) &&
        received->GetKind() != IZRChatMessage::hiddenKind)
        m_view.AddChatMessage(*received);
}

// Scrolls to the end of these messages. The view lays them out together when it is next painted.
void ZRChatCtrl::OnMessageArrayRecv(const IKZArray& messages)
{
    m_view.SetScrollLock(false);
    for (const KZValue& message : messages)
        OnMessageRecv(message.Object<IZRMessage>());
}

void ZRChatCtrl::OnPersonalPrompt(const FavaorPush& push)
{
    if (push.has_value_1() && push.has_uid() && ZRUtil::Core::IsSelf(push.uid()) &&
        !ZRUtil::Kernel::IsSelfHost(ZRAppUtil::GetRoom(m_plugin.Lock())))
        m_view.AddPrompt(WSFromUtf8(push.text()));
}
