#include "Host/HostProgram.h"

#include "Host/EndSignals.h"
#include "Host/FollowLink.h"
#include "Host/Services/HostShell.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Core/Text.h"
#include "Platform/Windows/Shell.h"
#include "Server/Features/Audience/AudienceFeature.h"
#include "VUdod/Include/ZR/Core/IZRKeyValueDB.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Include/IZRMainWnd.h"

#include <QBackingStore>
#include <QDir>
#include <QFileInfo>
#include <QWidget>

namespace
{
constexpr GUID sessionClass = "{C7DB093B-462D-40F6-B776-B9A0FA9178D3}"_guid;
constexpr GUID messageBoxClass = "{4BA9E90F-DA9F-446E-B0BA-FBD3C992344C}"_guid;

std::u16string Text(std::u16string_view key) { return KZLoadString(key, u"host"); }

std::u16string DescribeFailure(uint32_t kind, uint32_t code)
{
    if (kind == SessionResult::KickedOut)
        return Text(u"RemovedEarlier");
    if (code == ErrorCode::TimeOut || code == ErrorCode::NoResult)
        return Text(u"NoAnswer");
    return Format(Text(u"Failed"), code);
}
} // namespace

// Shows in the window what the session reports. Whatever stops the session or opens a room is posted to the
// loop, since the session is still busy with its report.
class HostProgram::Shell final : public HostShell
{
public:
    explicit Shell(HostProgram& program) : HostShell(program.m_client.settings), m_program(program) {}

    void OnRoomInfo(std::u16string_view roomName, uint32_t userCount, uint32_t showNo) override
    {
        HostShell::OnRoomInfo(roomName, userCount, showNo);
        ShowRoom(roomName, userCount, showNo);
    }
    void OnSessionResult(uint32_t kind, uint32_t code) override
    {
        HostShell::OnSessionResult(kind, code);
        if (kind != SessionResult::Entered)
            return m_program.ShowStatus(DescribeFailure(kind, code));
        const auto room = m_program.m_session->GetRoom();
        ShowRoom(room->GetName(), room->GetUserCount(), room->GetShowNo());
        m_program.m_signIn.Join(m_program.m_session->GetPluginCenter());
    }
    void OnSelfKickedOut() override
    {
        HostShell::OnSelfKickedOut();
        Post([this] { m_program.Leave(Text(u"Removed")); });
    }
    // A session that stops without a status was closed by the user, and that ends the program.
    void OnSessionStopped() override
    {
        HostShell::OnSessionStopped();
        if (m_program.m_status.empty())
            m_program.End();
    }
    void OpenRoom(uint32_t roomId, int32_t channelId, int32_t fromId) override
    {
        HostShell::OpenRoom(roomId, channelId, fromId);
        // A user who is in that room already stays in it, to keep the seat or the place in the queue.
        const Server::Room* const room = m_program.m_server.FindRoom(roomId);
        if (room && !m_program.IsOpen(*room))
            Post([this, showNo = room->ShowNo()] { m_program.Open(showNo); });
    }
    void PostQuitEvent(bool flag) override
    {
        HostShell::PostQuitEvent(flag);
        m_program.End();
    }

private:
    // There may be no window yet, because the first news of a room comes before it.
    void ShowRoom(std::u16string_view name, uint32_t userCount, uint64_t showNo)
    {
        if (const auto window = m_program.m_session->GetMainWnd())
            window->SetRoomTitle(name, showNo);
        m_program.m_window->ShowUserCount(userCount);
    }
    void Post(AsyncTask::Task task) { m_program.m_client.loop.PostTask(std::move(task)); }

    HostProgram& m_program;
};

HostProgram::HostProgram(HostSettings settings, ClassObjectSource module, RoomServer& server,
                         IRoomServer& line)
    : m_server(server),
      m_client(std::move(settings), module, line),
      m_session(Util::Core::CreateObject<IZRSession>(sessionClass)),
      m_hall(
          *m_window, m_server, [this](const Server::Room& room) { return IsOpen(room); },
          [this](uint32_t showNo) { m_client.loop.PostTask([this, showNo] { Open(showNo); }); })
{
    StartServer();
    m_client.platform->AddService(IZRShellService::iid, static_cast<IZRShellService*>(Make<Shell>(*this)));
    m_listener.On(m_window, QVEvent::Closed, [this] { End(); });
    SetLinkFailure([this](std::u16string_view link) { SayNoOpener(link); });
}

HostProgram::~HostProgram()
{
    SetLinkFailure(nullptr);
    m_session->Stop();
    m_client.WaitForExit();
}

bool HostProgram::IsOpen(const Server::Room& room) const
{
    return room.ShowNo() == m_showNo && m_status.empty() && room.Has(m_client.settings.uid);
}

void HostProgram::StartServer()
{
    // Downloads are cached by address. With the port of the last time, the addresses stay the same and the
    // cache still works.
    const auto kept = Util::Core::GetService<IZRKeyValueDB>()->OpenDomain(u"Server");
    const auto lastPort = uint16_t(kept ? kept->GetInt("webPort") : 0);
    if (m_server.web.Listen(lastPort))
    {
        KZSetString(u"URL_Server", u"platform", Util::Convert::WSFromUtf8(m_server.web.Url()));
        if (kept && m_server.web.Port() != lastPort)
            kept->SetInt("webPort", m_server.web.Port());
    }
    const HostSettings& settings = m_client.settings;
    m_server.Register(settings.uid, settings.Credentials());
    LinkFollows(m_server, m_client);
    m_demo.emplace(m_server, settings.uid, settings.gender == mavu::love::GENDER_FEMALE);
}

void HostProgram::Open(uint32_t showNo)
{
    // With a status set, the end of the session before does not end the program. If that session was still
    // entering its room, it reports a failure, which the new status replaces.
    m_status = Text(u"Entering");
    m_session->Stop();
    m_showNo = showNo;
    Server::Room& room = *m_server.FindRoomByShowNo(showNo);
    m_voices = std::make_unique<HostVoices>(m_client.audio->Room(room.Id()).av,
                                            &m_server.Get<Server::AudienceFeature>().StrayVoices(room));
    m_window->LeaveHall();
    m_window->ShowStatus(Text(u"Entering"));
    m_status.clear();

    const auto startValues = Make<IKZData>();
    startValues->Set("fromId", m_client.settings.fromId);
    startValues->Set("sourceVersion", m_client.settings.version);
    startValues->Set("s_nick", m_client.settings.name);
    startValues->Set("n_gender", m_client.settings.gender);
    // The settings have no birthday, and without one the own card says "0 years".
    for (const auto& [key, number] : {std::pair("year", 1998u), {"month", 5u}, {"day", 20u}})
        startValues->Set(std::string("n_birthday_") + key, number);
    for (const std::string place : {"s_hometown", "s_addr"})
    {
        startValues->Set(place + "_country", m_client.settings.country);
        startValues->Set(place + "_prov", m_client.settings.province);
        startValues->Set(place + "_city", m_client.settings.city);
    }
    m_session->SetParentElement(m_window);
    m_session->Start(showNo, m_window, startValues);
}

void HostProgram::Leave(std::u16string_view why)
{
    ShowStatus(why);
    m_session->Stop();
    m_voices.reset();
}

void HostProgram::ShowStatus(std::u16string_view text)
{
    m_status = text;
    m_window->ShowStatus(text, [this] { m_client.loop.PostTask([this] { Open(m_showNo); }); });
}

void HostProgram::SayNoOpener(std::u16string_view link)
{
    const auto box = Util::Core::CreateObject<ISimpleMessagaeBoxBuilder>(messageBoxClass);
    if (!box)
        return;
    box->SetTitle(KZLoadString(u"Prompt"));
    // Query and fragment are left out, since they may hold keys.
    box->SetText(Format(Text(u"NoOpener"), link.substr(0, link.find_first_of(u"?#"))));
    box->SetButtonText(KZLoadString(u"OK"), {});
    m_client.messageBoxes->Show(nullptr, box, nullptr);
}

// Only ends the loop. The room is left later, after all open boxes have returned to the code that asked.
void HostProgram::End()
{
    m_client.loop.End();
    m_window->Destroy();
}

void HostProgram::Run()
{
    const EndSignals endSignals([this] { End(); });
    m_window->FitScreen();
    Open(m_client.settings.room);
    // The window appears together with its room: to paint it empty first would delay the room. When the room
    // takes longer, the window appears without it, and says what it is waiting for.
    constexpr int64_t patience = 200;
    m_client.loop.PostDelayedTask([window = m_window] { window->Appear(); }, patience);
    while (!m_client.loop.HasEnded())
        m_client.loop.Run();
}

std::string HostProgram::SavePicture(const std::string& path)
{
    constexpr int64_t liveTime = 3000;
    const QString file = QString::fromStdString(path);
    if (!QFileInfo(file).absoluteDir().exists())
        return "The picture cannot be written: there is no folder for " + path + ".";

    // Nobody is there to answer message boxes.
    m_client.messageBoxes->answer = [](IQVStandardWin&) { return HostMessageBoxes::Answer{}; };
    m_window->Show();
    Open(m_client.settings.room);
    bool isDue = false;
    m_client.loop.PostDelayedTask([&] { isDue = true; }, liveTime);
    // On a busy machine, the users' heads take longer than that to load.
    m_client.loop.RunUntil([&] { return (isDue && !CKZHttpDownload::IsAnyRunning()) || !m_status.empty(); });
    if (!m_status.empty())
        return Util::Convert::Utf8FromWS(m_status);
    QBackingStore* const screen = QWidget::find(WId(m_window->GetHandle()))->backingStore();
    return static_cast<QImage*>(screen->paintDevice())->save(file, "PNG")
               ? ""
               : "The picture cannot be written to " + path + ".";
}
