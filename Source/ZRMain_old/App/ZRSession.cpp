#include "ZRMain_old/App/ZRSession.h"

#include "Platform/Core/StringTable.h"
#include "VUdod/Base/Util/Core.h"
#include "VUdod/Include/ZR/Core/IZRShellService.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRRoom.h"
#include "VUdod_old/Protocol/Commands.h"
#include "ZRMain_old/App/Ctrl/MessageBox/Prompts.h"
#include "ZRMain_old/App/MainWnd/ZRMainWnd.h"
#include "ZRMain_old/App/ZRPluginCenter.h"
#include "ZRMain_old/App/ZRRoomEntry.h"

namespace
{
constexpr char16_t tag[] = u"App|Session";

void Report(uint32_t kind, uint32_t code)
{
    if (const auto shell = Util::Core::GetService<IZRShellService>())
        shell->OnSessionResult(kind, code);
}

uint32_t ResultOf(uint32_t code)
{
    switch (code)
    {
    case ErrorCode::KickedOut: return SessionResult::KickedOut;
    case ErrorCode::EntryRefused: return SessionResult::EntryRefused;
    default: return SessionResult::Failed;
    }
}

std::u16string BuildEnterFailText(uint32_t code, std::u16string_view text)
{
    if (text.empty())
        return Format(KZLoadString(u"EntryFailed"), code);
    if (code == ErrorCode::KickedOut)
        return KZLoadString(u"EntryFailed_KickedOut");
    return std::u16string(text);
}
} // namespace

ZRSession::ZRSession()
{
    m_entryEvents->OnRoomEnter = [this](uint64_t, uint32_t code, std::u16string_view text)
    { OnRoomEnter(code, text); };
    m_entryEvents->OnRoomExit = [this](uint64_t, uint32_t) { OnRoomExit(); };
    m_entryEvents->OnSelfBeKickOutRoom = [this](uint64_t) { OnSelfBeKickOutRoom(); };
    m_processEvents->OnExit = [this] { OnProcessExit(); };
}

ZRSession::~ZRSession()
{
    CloseMainWnd();
    ReleaseExitLock();
}

bool ZRSession::IsLeaving() const
{
    return m_holdsExitLock || (m_state != State::Entering && m_state != State::InRoom);
}

HRESULT ZRSession::Start(uint64_t showNo, IQVWin* hostWindow, IKZData* startValues)
{
    if (m_state == State::Entering || m_state == State::InRoom)
    {
        Util::Log::Write(Util::Log::Information, tag, u"Can not start, cur state=%d", m_state);
        return E_FAIL;
    }
    // After a sign-out, the window of the last room is still open.
    CloseMainWnd();
    ChooseRoom(showNo);
    m_roomEntry->SetParams(startValues);
    m_hostWindow = hostWindow;
    m_state = State::Entering;
    m_roomEntry->Enter();
    return S_OK;
}

void ZRSession::ChooseRoom(uint64_t showNo)
{
    if (m_roomEntry && showNo == m_showNo)
        return;
    m_showNo = showNo;
    m_roomEntry = Make<ZRRoomEntry>();
    m_entryEvents.SetEvtSrc(m_roomEntry, true);
    m_roomEntry->Init(showNo);
}

HRESULT ZRSession::Stop()
{
    if (m_state == State::Stopping)
    {
        Util::Log::Write(Util::Log::Information, tag, u"being in Stopping, cur state=%d", m_state);
        return E_FAIL;
    }
    const ComPtr<IZRSession> held = this;
    const State before = std::exchange(m_state, m_roomEntry ? State::Stopping : State::Stopped);
    if (before == State::Entering)
        Report(SessionResult::Failed, ErrorCode::StoppedWhileEntering);
    CloseMainWnd();
    if (m_roomEntry)
        m_roomEntry->Exit();
    m_appContext = nullptr;
    if (const auto shell = Util::Core::GetService<IZRShellService>())
        shell->OnSessionStopped();
    return S_OK;
}

// --- What becomes of the room

void ZRSession::OnRoomEnter(uint32_t code, std::u16string_view text)
{
    const ComPtr<IZRSession> held = this;
    if (code)
        return IsLeaving() ? OnRoomExit() : OnEnterFailed(code, text);
    if (m_holdsExitLock)
    {
        m_state = State::Stopping;
        return m_roomEntry->Exit();
    }
    if (!OpenMainWnd())
    {
        m_state = State::Stopped;
        m_roomEntry->Exit();
        return Report(SessionResult::NoRoomWindow, ErrorCode::NoRoomWindow);
    }
    m_state = State::InRoom;
    m_roomEntry->SetWindow(m_mainWnd);
    const auto center = m_pluginCenter;
    center->Init(GetRoom(), m_mainWnd, m_appContext);
    if (m_state == State::InRoom)
        Report(SessionResult::Entered, ErrorCode::Success);
}

void ZRSession::OnEnterFailed(uint32_t code, std::u16string_view text)
{
    m_state = State::Stopped;
    const auto room = GetRoom();
    if (room && room->GetRoomState() == ZRRoomState::In)
        m_roomEntry->Exit();
    const std::u16string prompt = BuildEnterFailText(code, text);
    const ComPtr<IQVWin> owner = m_appContext ? m_appContext->GetWindow() : nullptr;
    Report(ResultOf(code), code);
    Prompt(owner, prompt, KZLoadString(u"CANCEL"));
}

void ZRSession::OnRoomExit()
{
    const ComPtr<IZRSession> held = this;
    if (std::exchange(m_state, State::Stopped) == State::Entering)
        Report(SessionResult::Failed, ErrorCode::LeftWhileEntering);
    ReleaseExitLock();
}

void ZRSession::ReleaseExitLock()
{
    if (!std::exchange(m_holdsExitLock, false))
        return;
    m_entryEvents.ResetEvtSrc();
    m_roomEntry = nullptr;
    Util::Log::Write(Util::Log::Information, tag, u"UnLockExit");
    if (const auto core = ZRUtil::Core::GetCore())
        core->GetXShell()->UnlockExit();
}

void ZRSession::OnSelfBeKickOutRoom()
{
    const ComPtr<IZRSession> held = this;
    const bool isLeaving = IsLeaving();
    if (isLeaving || m_state == State::Entering)
        OnRoomExit();
    if (isLeaving)
        return;
    Prompt(m_mainWnd, KZLoadString(u"SelfBeingKickOutTips"));
    Util::Log::Write(Util::Log::Information, tag, u"self being kicked out of room");
    if (const auto shell = Util::Core::GetService<IZRShellService>())
        shell->OnSelfKickedOut();
}

// If the user is still in the room, or on the way in or out, the process has to wait until the room has been
// left.
void ZRSession::OnProcessExit()
{
    const auto core = ZRUtil::Core::GetCore();
    if (m_holdsExitLock || m_state == State::Created || m_state == State::Stopped || !core)
        return;
    Util::Log::Write(Util::Log::Information, tag, u"LockExit");
    core->GetXShell()->LockExit();
    m_holdsExitLock = true;
    m_roomEntry->Exit();
}

// --- The window

bool ZRSession::OpenMainWnd()
{
    if (!m_hostWindow || m_hostWindow->IsDestroyed())
        return false;
    if (m_mainWnd)
        return true;
    const auto window = Make<ZRMainWnd>();
    if (FAILED(window->Create(nullptr, nullptr)))
        return false;
    m_mainWnd = window;
    m_listener.On(m_mainWnd, QVEvent::Closed, [this] { OnMainWndClose(); });
    if (m_appContext)
        m_appContext->SetMainWnd(m_mainWnd);
    m_mainWnd->Show();
    m_pluginCenter = Util::Core::CreateObject<IZRPluginCenter>(ZRPluginCenter::clsid);
    return true;
}

void ZRSession::CloseMainWnd()
{
    if (const auto center = std::exchange(m_pluginCenter, nullptr))
        center->Uninit();
    if (m_hostWindow && !m_hostWindow->IsDestroyed())
        m_hostWindow->Restore();
    m_hostWindow = nullptr;
    const auto window = std::exchange(m_mainWnd, nullptr);
    if (!window)
        return;
    window->Destroy();
    Util::Log::Write(Util::Log::Information, u"ZRSession", u"退房时UninitWindow房间窗口");
}

void ZRSession::OnMainWndClose()
{
    if (m_roomEntry)
        m_roomEntry->SetWindow(nullptr);
    Stop();
}

void ZRSession::Prompt(IQVWin* owner, std::u16string_view text, std::u16string_view secondButton)
{
    ZRUtil::ShowMessageBox(owner, text, KZLoadString(u"OK"), secondButton);
}
