#include "ZRMain_old/App/Plugin/Chat/ZRChatRichEdit.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/Layout.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichAtPeerObj.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichSysFace.h"
#include "ZRMain_old/App/Plugin/Chat/ZRAtPeerInfo.h"

namespace
{
constexpr int32_t lineSpacing = 30;
constexpr COLORREF mentionColour = 0xF7A86A;

ComPtr<IZRMessageElement> TextElement(std::u16string_view text)
{
    const auto element = Util::Core::CreateObject<IZRTextElement>();
    element->SetText(text);
    return element;
}

ComPtr<IZRMessageElement> FaceElement(int32_t number)
{
    const auto element = Util::Core::CreateObject<IZRFaceElement>();
    element->SetFaceIndex(number);
    return element;
}
} // namespace

HRESULT ZRChatRichEdit::Create(IQVElement* parent, IKZData* data)
{
    if (FAILED(CKZRichEditCtrl::Create(parent, data)) ||
        FAILED(Util::QV::FillElementByXtml(u"platformxtml:Chat.xml|ChatInput", this)))
        return E_FAIL;
    EnableContextMenu(false);
    FindByName(u"re_vscroll")->SetStyle(u"ZR_VerScrollbarInit");
    SetLineSpacing(lineSpacing);
    return S_OK;
}

ComPtr<IZRChatMessage> ZRChatRichEdit::GetMessage() const
{
    if (GetLength() < 1)
        return nullptr;
    const auto message = Make<ZRChatMessage>();
    message->Init();
    const auto peers = Make<IKZArray>();
    for (const auto& [text, object] : GetContent())
        if (!object)
            message->AddElement(TextElement(text));
        else if (const auto face = Query<IWJRichSysFace>(object))
            message->AddElement(FaceElement(face->GetFaceIndex()));
        else if (const auto mention = Query<IWJRichAtPeerObj>(object))
        {
            message->AddElement(TextElement(mention->GetText() + u' '));
            const auto peer = Make<ZRAtPeerInfo>();
            peer->SetUid(mention->GetUid());
            peer->SetNick(mention->GetName());
            peers->Append(peer);
        }
    if (peers->Count())
        message->SetAtPeers(*peers);
    return message;
}

std::optional<ZRChatRichEdit::MentionKey> ZRChatRichEdit::GetMentionKey() const
{
    constexpr char16_t endsOfKey[] = {u' ', u'\r', u'\n', u'\t', objectMark, 0};
    const Range selection = GetSel();
    const auto caret = size_t(selection.end);
    const std::u16string text = GetText();
    const size_t at = text.rfind(u'@', caret);
    if (selection.start != selection.end || caret == 0 || at == text.npos)
        return std::nullopt;
    if (at == caret)
        return MentionKey{text.substr(at + 1), int32_t(at)};
    const std::u16string key = text.substr(at + 1, caret - at - 1);
    if (key.find_first_of(endsOfKey) != key.npos)
        return std::nullopt;
    return MentionKey{key, int32_t(at)};
}

void ZRChatRichEdit::InsertMention(uint64_t uid, std::u16string_view nick,
                                   const std::optional<MentionKey>& typed)
{
    const auto mention = Make<CRichAtPeerObj>();
    const FontSpec font = GetDefaultFont();
    mention->SetFont(font.face, font.pixels);
    mention->SetTextColor(mentionColour);
    mention->SetUid(uid);
    mention->SetName(nick);
    if (typed)
        SetSel(typed->position, typed->position + 1 + int32_t(typed->key.size()));
    InsertObject(mention, true);
}
