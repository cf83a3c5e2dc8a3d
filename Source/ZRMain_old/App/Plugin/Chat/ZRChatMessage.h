#pragma once

#include "Platform/Core/Data.h"
#include "VUdod/Include/ZR/Core/IZRMessage.h"

// A message of the host, as the room's chat needs it. The first element, tagged "MIF", names the sender, and
// is the only source of the name if the sender is not in the visitor list.
class ZRChatMessage : public ComSelf<ZRChatMessage, IZRMessage>
{
public:
    static constexpr GUID clsid = "{2A4F1253-7878-4E9E-A43A-40A6A3987752}"_guid;
    static constexpr GUID iid = "{A936C9D0-BF38-47AF-A009-964818BA5CAD}"_guid;

    static constexpr int32_t hiddenKind = 1;
    // The longest message, in units of text and faces. More than that is shown to nobody.
    static constexpr int32_t longest = 30;

    // Starts a new message of the signed-in user.
    void Init();
    // Wraps a received message. E_FAIL if that has no "MIF".
    HRESULT Attach(IZRMessage* message);

    // 0 if the sender is no number.
    uint64_t GetSenderUid();
    // Empty when the "MIF" cannot be read.
    std::u16string GetSenderNick();
    // All texts of the message, joined.
    std::u16string GetText();
    // An array of IZRAtPeerInfo, which is kept, but neither sent nor returned.
    void SetAtPeers(const IKZArray& peers) { (m_atPeers = Make<IKZArray>())->CopyFrom(peers); }
    HRESULT GetAtPeers(ComPtr<IKZArray>*) { return E_FAIL; }

    void AddElement(IZRMessageElement* element) override { Inner().AddElement(element); }
    uint32_t GetElementCount() override { return Inner().GetElementCount(); }
    ComPtr<IZRMessageElement> GetElement(uint32_t index) override { return Inner().GetElement(index); }
    void SetSender(std::string_view sender) override { Inner().SetSender(sender); }
    std::string GetSender() override { return Inner().GetSender(); }
    int32_t GetKind() override { return Inner().GetKind(); }

private:
    IZRMessage& Inner();
    ComPtr<IZRCustomElement> FindInfo();

    ComPtr<IZRMessage> m_inner;
    ComPtr<IKZArray> m_atPeers;
};
using IZRChatMessage = ZRChatMessage;
