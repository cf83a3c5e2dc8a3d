#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/ClipboardCode.h"

#include "Platform/Core/Text.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/OleDataSource.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichAtPeerObj.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"

std::u16string CWJClipboardCode::TextOf(const IQVRichEdit::Piece& piece)
{
    const auto mention = Query<IWJRichAtPeerObj>(piece.object);
    return mention ? mention->GetText() : Util::Text::ReplaceAll(piece.text, u"\r", u"\r\n");
}

void CTextClipboardCode::Encode(const CKZRichEditCtrl& edit, CKZOleDataSource& data) const
{
    std::u16string text;
    for (const IQVRichEdit::Piece& piece : edit.GetContent(edit.GetSel()))
        text += TextOf(piece);
    data.SetData(CF_UNICODETEXT, text);
}

bool CTextClipboardCode::CanDecode(const CKZOleDataSource& data) const { return data.Has(CF_UNICODETEXT); }

bool CTextClipboardCode::Decode(CKZRichEditCtrl& edit, const CKZOleDataSource& data) const
{
    if (const std::u16string text = UpToZero(data.GetData<std::u16string>(CF_UNICODETEXT)); !text.empty())
        edit.ReplaceSel(text);
    return true;
}
