#pragma once

#include "VUdod/Base/Util/Pushes.h"
#include "VUdod/Include/ZR/Core/IZRConversationMgr.h"
#include "ZRMain_old/App/Include/IZRGift.h"
#include "ZRMain_old/App/Plugin/Chat/FaceSelWnd.h"
#include "ZRMain_old/App/Plugin/Chat/ZRAtPeerListCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatRichEdit.h"
#include "ZRMain_old/App/Plugin/Chat/ZRFloodGuard.h"
#include "ZRMain_old/App/Plugin/Chat/ZROutputChatView.h"

// The chat's page: what is typed goes to the room's conversation, and what comes from there into the view.
class ZRChatCtrl : public ComExtension<ZRChatCtrl, ControlBase<IQVControl>>
{
public:
    static constexpr GUID clsid = "{A94C27F1-6D3E-4B85-8E10-5F7B92D4C3A6}"_guid;
    static constexpr GUID iid = "{D728AF45-B53F-4BD8-852F-5877BC85E496}"_guid;

    // To be called before Create.
    void SetPlugin(IZRPlugin* plugin) { m_plugin = plugin; }
    HRESULT Create(IQVElement* parent, IKZData* data = nullptr) override;
    // To be called once. Nothing can be sent before.
    HRESULT SetRoomId(uint64_t roomId);

    HRESULT OpenPrivateChat(uint64_t uid, std::u16string_view nick);
    // Lists the users whose nick contains the key.
    HRESULT SearchAtPeer(std::u16string_view key);
    HRESULT InsertAtPeer(uint64_t uid, std::u16string_view nick);
    HRESULT AddCommonMessage(std::string_view description) { return m_view.AddCommonMessage(description); }

private:
    void CreateView(IQVElement* frame);
    void FollowInput();
    void Listen();
    void OnDestroy() override;

    // --- Typing
    void OnInputKey(QVMessage& message);
    void OnInputNotify(const IKZData& notice);
    void TrackMention();
    // False for a key that the list of candidates has no use for.
    bool ChooseByKey(uint32_t key);
    void OnSelectFace(const TFACECELL& cell);
    void ShowTooLong();

    // --- Sending
    void Send();
    void PromptTooOften(uint64_t seconds);
    void OnSent(uint32_t code, IZRMessage* message);

    // --- Receiving
    void OnMessageRecv(IZRMessage* message);
    void OnMessageArrayRecv(const IKZArray& messages);
    void OnPersonalPrompt(const mavu::love::FavaorPush& push);

    WeakPtr<IZRPlugin> m_plugin;
    ComPtr<IZRConversation> m_pConv;
    ZRFloodGuard m_flood;
    std::optional<ZRChatRichEdit::MentionKey> m_mention;
    // What was typed, for each message that has no answer yet.
    std::map<IZRMessage*, ZRChatRichEdit::Content> m_typed;

    ZROutputChatView m_view;
    CFaceSelWnd m_picker;
    ComPtr<ZRChatRichEdit> m_input;
    ComPtr<IQVElement> m_sendButton;
    ComPtr<IQVElement> m_tooLongTip;
    ComPtr<ZRAtPeerListCtrl> m_candidates; // from the first search on

    SinkPtr<IZRSendCallback> m_sendResults;
    SinkPtr<IZRNewMessageSink> m_messages;
    EventSink<IZRGiftEvt> m_gifts;
    ZRPushes m_pushes;
    CKZTimerCallbackPtr m_tipTimer{[this](uint32_t) { m_tooLongTip->SetHidden(true); }};
};
