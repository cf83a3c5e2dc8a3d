#include "ZRMain_old/App/Plugin/RoomNotice/ZRRoomNoticeEditableView.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVImage.h"
#include "Platform/Gui/IQVLabel.h"
#include "Platform/Gui/Keys.h"
#include "VUdod_old/Protocol/Commands.h"

namespace
{
constexpr uint32_t resultTime = 1000;

constexpr std::u16string_view parts[] = {u"Display",   u"EditBox", u"Publish",    u"OperationBar",
                                         u"StatusBar", u"Send",    u"StatusIcon", u"StatusHint"};
struct Look
{
    // A sign for each of the parts: + is shown, - is hidden, and a dot stays as it is.
    std::string_view signs;
    std::u16string_view icon = {};
    std::u16string_view hint = {}; // the key of its text, and the name of its style
};
// In the order of the statuses.
constexpr Look looks[] = {
    {"--+--..."},
    {"+--+-..."},
    {"-+--++--"},
    {".....-++", u"platformres:RoomNotice\\notice_committing.png", u"CommittingDot"},
    {".....-++", u"platformres:RoomNotice\\notice_commit_succ.png", u"CommitSucc"},
    {".....-++", u"platformres:RoomNotice\\notice_commit_fail.png", u"CommitFail"},
};
} // namespace

HRESULT ZRRoomNoticeEditableView::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(LoadLayout(u"platformxtml:RoomNotice\\RoomNotice.xml|RoomNoticeEditableView", parent)))
        return E_FAIL;
    m_display = Find<IQVRichEdit>(u"Display");
    m_editBox = Find<IQVRichEdit>(u"EditBox");
    if (!m_display || !m_editBox)
        return Destroy(), E_FAIL;
    if (const auto bar = Find(u"re_vscroll"))
        bar->SetStyle(u"ZR_VerScrollbarInit");

    for (const auto name : {u"Publish", u"Edit"})
        On(Find(name), QVEvent::Click, [this] { OnPublishClick(); });
    On(m_editBox, QVEvent::RichEditNotify, [this] { OnEditTextChange(); });
    OnMessageOf(m_editBox, QVMsg::KeyDown, [this](QVMessage& message) { OnEditKey(message); });
    On(Find(u"Send"), QVEvent::Click, [this] { OnSendClick(); });
    On(Find(u"ClearNotice"), QVEvent::Click, [this] { OnClearNoticeClick(); });

    m_noticeEvents->OnNoticeUpdate = [this](IZRRoomNotice*, uint32_t) { OnNoticeUpdate(); };
    m_noticeEvents->OnSetNoticeCallback = [this](IZRRoomNotice*, uint32_t code)
    { OnSetNoticeCallback(code); };
    m_noticeEvents->OnDeleteNoticeCallback = [this](IZRRoomNotice*, uint32_t) { ShowNoticeBeside(); };
    m_noticeEvents.SetEvtSrc(m_notice);

    ShowNotice();
    return S_OK;
}

void ZRRoomNoticeEditableView::OnDestroy()
{
    m_noticeEvents.ResetEvtSrc();
    m_afterResult.Erase();
}

void ZRRoomNoticeEditableView::SetEditingStatus(EditingStatus status)
{
    m_status = status;
    m_afterResult.Erase();
    // Nobody types into what is being published.
    m_editBox->SetReadOnly(status == Committing || status == CommitSucc);
    const Look& look = looks[status - Empty];
    for (size_t index = 0; index < std::size(parts); ++index)
        if (const auto part = Find(parts[index]); part && look.signs[index] != '.')
            part->SetHidden(look.signs[index] == '-');
    if (look.hint.empty())
        return;
    if (const auto icon = Find<IQVImage>(u"StatusIcon"))
        icon->SetPicture(look.icon);
    if (const auto hint = Find<IQVLabel>(u"StatusHint"))
    {
        hint->SetStyle(look.hint);
        hint->SetText(KZLoadString(look.hint));
    }
}

void ZRRoomNoticeEditableView::ShowNotice()
{
    const std::u16string text = m_notice ? m_notice->GetContent() : u"";
    m_display->SetText(text);
    m_editBox->SetText(text);
    SetEditingStatus(text.empty() ? Empty : Showing);
}

// --- What the user does

void ZRRoomNoticeEditableView::OnPublishClick()
{
    SetEditingStatus(Editing);
    OnEditTextChange();
    m_editBox->SetFocus();
    m_editBox->SetSel(-1, -1);
}

void ZRRoomNoticeEditableView::OnEditTextChange()
{
    const int32_t length = m_editBox->GetLength();
    const bool isEmpty = length == 0 && !m_editBox->IsComposing();
    if (const auto prompt = Find(u"EditPrompt"))
        prompt->SetHidden(!isEmpty);
    if (const auto count = Find<IQVLabel>(u"WordsNum"))
        count->SetText(Format(u"%d/50", length));
    if (const auto send = Find(u"Send"))
        send->SetEnabled(!isEmpty);
}

// Return would make more lines than there is room for.
void ZRRoomNoticeEditableView::OnEditKey(QVMessage& message)
{
    message.handled = message.key == QVKey::Escape || message.key == QVKey::Return;
    if (message.key == QVKey::Escape)
        ShowNotice();
}

void ZRRoomNoticeEditableView::OnSendClick()
{
    if (!m_notice)
        return;
    SetEditingStatus(Committing);
    ++m_publications;
    if (!m_notice->SetNotice(m_editBox->GetText()))
        OnSetNoticeCallback(ErrorCode::TimeOut);
}

void ZRRoomNoticeEditableView::OnClearNoticeClick()
{
    if (!m_notice || !m_notice->DeleteNotice())
        return;
    m_editBox->SetText({});
    SetEditingStatus(Empty);
}

// --- What the server says

// A new notice replaces the one on display. What the user has typed stays in the edit box, and "Edit" shows
// it again. The same notice once more does not interrupt the user.
void ZRRoomNoticeEditableView::OnNoticeUpdate()
{
    if (m_status == Committing)
        return;
    const std::u16string before = m_display->GetText();
    m_display->SetText(m_notice->GetContent());
    if (m_status != CommitSucc && (m_status != Editing || m_display->GetText() != before))
        SetEditingStatus(m_notice->GetContent().empty() ? Empty : Showing);
}

void ZRRoomNoticeEditableView::OnSetNoticeCallback(uint32_t code)
{
    m_publications = std::max(0, m_publications - 1);
    // The user has left this publication, and is writing or publishing the next notice.
    if (m_status != Committing || m_publications)
        return ShowNoticeBeside();
    if (!code)
        m_display->SetText(m_notice->GetContent());
    SetEditingStatus(code ? CommitFail : CommitSucc);
    m_afterResult.SetTimeout(resultTime, code ? Editing : Showing);
}

// The kernel's notice has changed only if the server has accepted the change. The edit box may hold the next
// notice by now, and keeps it.
void ZRRoomNoticeEditableView::ShowNoticeBeside()
{
    if (m_status == Empty || m_status == Showing)
        ShowNotice();
    else
        m_display->SetText(m_notice->GetContent());
}
