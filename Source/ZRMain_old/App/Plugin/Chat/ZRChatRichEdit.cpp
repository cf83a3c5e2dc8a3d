#include "ZRMain_old/App/Plugin/Chat/ZRChatRichEdit.h"

#include "Platform/Core/PlatformCore.h"
#include "Platform/Gui/Layout.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichAtPeerObj.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichSysFace.h"
#include "ZRMain_old/App/Plugin/Chat/ZRAtPeerInfo.h"
#include "ZRMain_old/App/Plugin/Chat/ZRChatNick.h"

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

std::u16string TextOf(const IWJRichAtPeerObj& mention) { return mention.GetText() + u' '; }

// The units that a message counts: a mention is a text in it, and a face is one unit.
int32_t CountUnits(const ZRChatRichEdit::Content& content)
{
    int32_t units = 0;
    for (const auto& [text, object] : content)
    {
        const auto mention = Query<IWJRichAtPeerObj>(object);
        units += mention ? int32_t(TextOf(*mention).size()) : object ? 1 : int32_t(text.size());
    }
    return units;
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
    m_mostCharacters = GetLimit();
    m_textListener.On(this, QVEvent::RichEditNotify,
                      [this](IKZData* notice)
                      {
                          if (notice->GetNumber<uint32_t>("dwNotify") == TextChanged)
                              FitLimit();
                      });
    return S_OK;
}

void ZRChatRichEdit::FitLimit()
{
    const int32_t beyondCharacters = CountUnits(GetContent()) - GetLength();
    SetLimit(std::min(m_mostCharacters, IZRChatMessage::longest - beyondCharacters));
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
            message->AddElement(TextElement(TextOf(*mention)));
            const auto peer = Make<ZRAtPeerInfo>();
            peer->SetUid(mention->GetUid());
            peer->SetNick(mention->GetName());
            peers->Append(peer);
        }
    if (peers->Count())
        message->SetAtPeers(*peers);
    return message;
}

void ZRChatRichEdit::PutBack(const Content& content)
{
    for (const auto& [text, object] : content)
        if (object)
            InsertObject(object, true);
        else
            ReplaceSel(text);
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

bool ZRChatRichEdit::InsertMention(uint64_t uid, std::u16string_view nick,
                                   const std::optional<MentionKey>& typed)
{
    const auto mention = Make<CRichAtPeerObj>();
    const FontSpec font = GetDefaultFont();
    mention->SetFont(font.face, font.pixels);
    mention->SetTextColor(mentionColour);
    mention->SetUid(uid);
    mention->SetName(ShortNick(nick));
    const Range replaced =
        typed ? Range{typed->position, typed->position + 1 + int32_t(typed->key.size())} : GetSel();
    const int32_t kept = CountUnits(GetContent()) - CountUnits(GetContent(replaced));
    if (kept + int32_t(TextOf(*mention).size()) > IZRChatMessage::longest)
        return false;
    SetSel(replaced.start, replaced.end);
    return InsertObject(mention, true);
}
