#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeView.h"

#include "Platform/Gui/IQVRichEdit.h"

HRESULT ZRRoomNoticeView::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:RoomNotice\\RoomNotice.xml|RoomNoticeView", parent)))
        return E_FAIL;
    if (const auto bar = Find(u"re_vscroll"))
        bar->SetStyle(u"ZR_VerScrollbarInit");
    m_noticeEvents->OnNoticeUpdate = [this](IZRRoomNotice*, uint32_t) { ShowNotice(); };
    m_noticeEvents.SetEvtSrc(m_notice);
    ShowNotice();
    return S_OK;
}

void ZRRoomNoticeView::ShowNotice()
{
    const std::u16string text = m_notice ? m_notice->GetContent() : u"";
    if (const auto content = Find<IQVRichEdit>(u"Content"))
    {
        content->SetText(text);
        content->SetHidden(text.empty());
    }
    if (const auto none = Find(u"NoNoticeFrm"))
        none->SetHidden(!text.empty());
}
