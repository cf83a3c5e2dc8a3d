#include "ZRMain_old/App/Plugin/Profile/Adore/ZRAdoreOtherListItem.h"

#include "Platform/Core/Digits.h"
#include "Platform/Core/Format.h"
#include "Platform/Core/Log.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVWin.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod_old/Protocol/Commands.h"
#include "VUdod_old/Protocol/user.pb.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using namespace mavu::love;

namespace
{
std::u16string LinkToRoom(uint32_t roomId)
{
    using Util::Text::ToHex;
    return Format(u"corvane://StartupApp/?subcmd=Vespera&operate=OpenRoom&roomId=%u&loadingshow=0&channelid=1"
                  u"&fromid=%u&appName=%s&extParam=%s&fuin=%I64u",
                  roomId, ZRUtil::Core::GetFromId(),
                  ToHex(Util::Convert::GbkFromWS(KZLoadString(u"AppName"))), ToHex("&uiType=1"),
                  ZRUtil::Core::GetSelfUin());
}

void SayNoEntry(IQVWin* window, uint32_t code)
{
    if (window)
        ZRUtil::ShowMessageBox(
            window,
            KZLoadString(code == ErrorCode::TimeOut ? u"OtherRoomFailed_TimeOut" : u"OtherRoomFailed"),
            KZLoadString(u"OK"));
}
} // namespace

HRESULT ZRAdoreOtherListItem::Create(IQVElement* parent, IKZData*)
{
    if (FAILED(Build(u"platformxtml:Adore\\Adore.xml|OtherAdoreItem", parent)))
    {
        Util::Log::Write(Util::Log::Failure, u"ZRAdoreOtherListItem", u"ZRAdoreOtherListItemm Create Fail");
        return E_FAIL;
    }
    const auto follow = Find<IQVButton>(u"subscribe");
    m_room = Find<IQVButton>(u"room");
    if (!follow || !m_room)
        return E_FAIL;
    m_follow.Init(follow, [this] { OnFollowChange(); });
    On(m_room, QVEvent::Click, [this] { OnRoomClick(); });
    return S_OK;
}

void ZRAdoreOtherListItem::SetInfo(const ZRAdoreInfo& entry)
{
    ZRAdoreListItem::SetInfo(entry);
    if (std::exchange(m_uid, entry.uid) != entry.uid)
        m_requests.Forget();
    m_follow.SetUser(entry.uid);
    m_follow.ShowState(entry.isSubscribed);
    const bool isOnline = !entry.roomName.empty();
    m_room->SetStyle(isOnline ? u"ZR_RoomState_Button" : u"ZR_Room_Offline_Button");
    m_room->SetText(isOnline ? entry.roomName : KZLoadString(u"NotInARoom"));
    m_room->SetHidden(!entry.isSubscribed);
}

// Hides the room button until the list, which also names the user's room, has been loaded again.
void ZRAdoreOtherListItem::OnFollowChange()
{
    m_room->SetHidden(true);
    onOutdated();
}

void ZRAdoreOtherListItem::OnRoomClick()
{
    GetRoomsByUsersReq request;
    request.add_uid_list(m_uid);
    m_requests.Send(Command::GetRoomsByUsers, request,
                    [this](const ZRReply& reply, const GetRoomsByUsersRsp& answer)
                    {
                        if (!reply.Succeeded())
                            SayNoEntry(GetOwnerWin(), reply.code);
                        else if (answer.room_list_size() == 1)
                            ZRAppUtil::OpenAppLink(LinkToRoom(answer.room_list(0).room_id()));
                    });
}
