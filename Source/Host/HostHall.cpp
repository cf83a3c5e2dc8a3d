#include "Host/HostHall.h"

#include "Platform/Core/Format.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Gui/IQVText.h"
#include "Platform/Gui/Layout.h"
#include "Server/RoomServer.h"

using Util::Convert::WSFromUtf8;

namespace
{
constexpr uint64_t refreshTime = 2000;

std::u16string Text(std::u16string_view key) { return KZLoadString(key, u"host"); }
} // namespace

HostHall::HostHall(HostWindow& window, RoomServer& server, IsOpen isOpen,
                   std::function<void(uint32_t showNo)> enter)
    : m_window(window),
      m_server(server),
      m_isOpen(std::move(isOpen)),
      m_enter(std::move(enter)),
      m_frame(window.FindByName(u"Hall"))
{
    m_listener.OnMessage(m_frame, QVMsg::Sized, [this](QVMessage&) { OnShownOrHidden(); });
}

void HostHall::OnShownOrHidden()
{
    if (m_frame->IsHidden())
        return m_refresh.Erase();
    if (m_frame->GetChildren().empty())
        Util::QV::CreateElementByXtml(u"platformxtml:Host.xml|HallPage", m_frame);
    ShowRooms();
    m_refresh.SetInterval(refreshTime);
}

void HostHall::ShowRooms()
{
    for (const auto& [id, room] : m_server.Rooms())
    {
        const auto card = GetCard(id);
        const auto say = [&](std::u16string_view name, std::u16string_view text)
        {
            if (const auto label = card ? card->FindByName<IQVText>(name) : nullptr)
                label->SetText(text);
        };
        const Server::User* const host = m_server.FindUser(room.Host());
        say(u"HallRoomName", Format(Text(u"HallRoomName"), WSFromUtf8(room.Name()), room.ShowNo()));
        say(u"HallRoomState",
            Format(Text(u"HallRoomState"), Text(Format(u"HallStage%d", int32_t(room.Stage()))),
                   host ? WSFromUtf8(host->profile.name()) : Text(u"HallNoHost")));
        say(u"HallRoomCount", Format(Text(u"UserCount"), uint32_t(room.Count())));
        say(u"HallRoomEnter", Text(m_isOpen(room) ? u"HallReturn" : u"HallEnter"));
    }
}

ComPtr<IQVElement> HostHall::GetCard(uint32_t roomId)
{
    ComPtr<IQVElement>& card = m_cards[roomId];
    const auto list = card ? nullptr : m_frame->FindByName(u"HallRooms");
    if (list && (card = Util::QV::CreateElementByXtml(u"platformxtml:Host.xml|HallRoom", list)))
        m_listener.On(card->FindByName(u"HallRoomEnter"), QVEvent::Click, [this, roomId] { Choose(roomId); });
    return card;
}

void HostHall::Choose(uint32_t roomId)
{
    if (const Server::Room& room = *m_server.FindRoom(roomId); m_isOpen(room))
        m_window.LeaveHall();
    else
        m_enter(room.ShowNo());
}
