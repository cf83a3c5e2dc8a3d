#include "ZRMain_old/App/Plugin/RoomFavorite/ZRRoomFavoritePlugin.h"

#include "Platform/Core/Encode.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/Dpi.h"
#include "Platform/Windows/Clipboard.h"
#include "VUdod/Base/Util/Report.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/Ctrl/MessageBox/ZRMessageBox.h"
#include "ZRMain_old/App/ZRAppUtil.h"

namespace
{
std::u16string WriteInvitation(IZRRoom& room)
{
    const std::u16string name = room.GetName();
    return Format(KZLoadString(u"FlyTicketTip"), name) + u"\n" +
           FormatNamed(KZLoadString(u"URL_FlyTicket"),
                       {{u"roomid", room.GetShowNo()}, {u"roomname", Util::Encode::EncodeUrl(name)}});
}
} // namespace

ZRRoomFavoritePlugin::ZRRoomFavoritePlugin()
{
    // A request that failed has left the list as it was.
    m_roomEvents->OnRequestFavorListCallback = [this](IZRRoomMgr*, uint32_t) { UpdateFavorButton(); };
    m_roomEvents->OnUnFavorRoomCallback = [this](IZRRoomMgr*, uint32_t) { UpdateFavorButton(); };
    m_roomEvents->OnFavorRoomCallback = [this](IZRRoomMgr*, uint32_t code) { OnFavorRoomCallback(code); };
}

void ZRRoomFavoritePlugin::OnInit()
{
    m_star = TakeButton(u"FavorRoom", &ZRRoomFavoritePlugin::OnFavorRoomClick);
    m_ticket = TakeButton(u"FlyTicket", &ZRRoomFavoritePlugin::OnFlyTicketClick);
    m_rooms = Util::Core::GetService<IZRRoomMgr>();
    if (!m_rooms)
        return;
    m_roomEvents.SetEvtSrc(m_rooms);
    // Until the list has come, nobody knows what a click on the star means.
    m_waitForList = WaitWith({m_star});
    m_rooms->RequestFavorList();
}

// The buttons belong to the window.
void ZRRoomFavoritePlugin::OnUninit()
{
    m_tasks.RevokeAll();
    m_roomEvents.ResetEvtSrc();
    m_listener.LeaveAll();
    for (const auto& button : {std::exchange(m_star, nullptr), std::exchange(m_ticket, nullptr)})
        if (button)
            button->SetHidden(true);
    m_rooms = nullptr;
}

ComPtr<IQVElement> ZRRoomFavoritePlugin::TakeButton(std::u16string_view name,
                                                    void (ZRRoomFavoritePlugin::*onClick)())
{
    const auto window = ZRAppUtil::GetMainWnd(this);
    const auto button = window ? window->FindByName(name) : nullptr;
    if (!button)
        return nullptr;
    button->SetHidden(false);
    m_listener.On(button, QVEvent::Click, [this, onClick] { (this->*onClick)(); });
    return button;
}

void ZRRoomFavoritePlugin::ReportClick(std::u16string_view module)
{
    ZRUtil::Report::ReportInRoom(u"click", module, GetRoom());
}

// --- The star, which follows the server's answer and never the click

void ZRRoomFavoritePlugin::OnFavorRoomClick()
{
    if (!m_rooms)
        return;
    ReportClick(u"collect");
    if (const uint64_t roomId = ZRAppUtil::GetRoomId(this); m_rooms->IsFavorRoom(roomId))
        m_rooms->UnFavorRoom(roomId, WaitWith({m_star}));
    else
        m_rooms->FavorRoom(roomId, WaitWith({m_star}));
}

void ZRRoomFavoritePlugin::OnFavorRoomCallback(uint32_t code)
{
    UpdateFavorButton();
    // Posted, because a message box would hold up the other listeners of this event.
    m_tasks.Post(0,
                 code ? &ZRRoomFavoritePlugin::ShowFavorFailPrompt : &ZRRoomFavoritePlugin::ShowFavorMsgBox);
}

void ZRRoomFavoritePlugin::UpdateFavorButton()
{
    m_waitForList.reset();
    if (m_star)
        m_star->SetStyle(m_rooms->IsFavorRoom(ZRAppUtil::GetRoomId(this)) ? u"ZR_UnFavor_Button"
                                                                          : u"ZR_Favor_Button");
}

void ZRRoomFavoritePlugin::ShowFavorMsgBox()
{
    const auto boxes = Util::Core::GetService<IZRMessageBoxService>();
    if (!boxes)
        return;
    const auto box = Make<ZRMessageBox>();
    box->SetTitle(KZLoadString(u"Prompt"));
    box->SetButtonText(KZLoadString(u"OK"), {});
    box->SetSize(460, 280);
    box->SetContentElement(
        Util::QV::CreateElementByXtml(u"platformxtml:RoomFavor\\RoomFavor.xml|FavorMsgBox"));
    boxes->Show(ZRAppUtil::GetMainWnd(this), box);
}

void ZRRoomFavoritePlugin::ShowFavorFailPrompt()
{
    ZRUtil::ShowPrompt(ZRAppUtil::GetMainWnd(this), u"FavorRoomFail");
}

// --- The ticket

void ZRRoomFavoritePlugin::OnFlyTicketClick()
{
    const auto room = GetRoom();
    if (!room || !SetClipboardText(WriteInvitation(*room)))
        return;
    constexpr int32_t overlap = 6;
    const RECT button = m_ticket->GetScreenRect();
    if (const auto tip = m_tip.Open(this, [] { return Make<IQVTipWin>(); }))
        tip->ShowAt({button.left, button.bottom - Util::QV::DPI::ScaleY(overlap)}, m_ticket,
                    KZLoadString(u"FlyTicketCopied"));
    ReportClick(u"share");
}
