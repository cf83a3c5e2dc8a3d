#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichOle.h"

#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/OleDataSource.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RhodaClipboard.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/RichEditCtrl.h"
#include "ZRMain_old/App/Plugin/Chat/LXRichEdit/XmlClipboardCode.h"

CWJRichOle::CWJRichOle()
{
    m_codecs.push_back(std::make_unique<ZRClipboardCode>());
    m_codecs.push_back(std::make_unique<CWombatClipboardCode>());
    m_codecs.push_back(std::make_unique<CTextClipboardCode>());
}

CKZRichOle::CKZRichOle() { m_codecs.push_back(std::make_unique<CRhodaClipboard>()); }

CRichOleBase::CRichOleBase() = default;
CRichOleBase::~CRichOleBase() = default;

void CRichOleBase::SetRichEdit(CKZRichEditCtrl* edit) { m_edit = edit; }

ClipboardData CRichOleBase::GetClipboardData()
{
    const auto source = Make<CKZOleDataSource>();
    if (m_edit)
        for (const auto& codec : m_codecs)
            codec->Encode(*m_edit, *source);
    return *source;
}

bool CRichOleBase::CanPaste(const ClipboardData& data)
{
    const auto source = Make<CKZOleDataSource>(data);
    return std::ranges::any_of(m_codecs, [&](const auto& codec) { return codec->CanDecode(*source); });
}

HRESULT CRichOleBase::Paste(const ClipboardData& data)
{
    const ComPtr<CKZRichEditCtrl> edit = m_edit;
    if (!edit)
        return E_NOINTERFACE;
    const auto source = Make<CKZOleDataSource>(data);
    const auto takes = [&](const auto& codec)
    { return codec->CanDecode(*source) && codec->Decode(*edit, *source); };
    return std::ranges::any_of(m_codecs, takes) ? S_OK : E_UNEXPECTED;
}
