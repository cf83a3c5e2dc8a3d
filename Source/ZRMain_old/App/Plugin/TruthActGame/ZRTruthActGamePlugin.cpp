#include "ZRMain_old/App/Plugin/TruthActGame/ZRTruthActGamePlugin.h"

#include "VUdod/Base/Util/Kernel.h"
#include "VUdod_old/Include/ZR/Kernel_old/IZRDatingList.h"
#include "ZRMain_old/App/Plugin/TruthActGame/TruthGameHelpers.h"
#include "ZRMain_old/App/ZRAppUtil.h"

using namespace TruthActGame;

namespace
{
constexpr uint64_t firstQueryDelay = 3000;
}

ZRTruthActGamePlugin::ZRTruthActGamePlugin() : m_firstQuery([this](uint32_t) { m_game->QueryTruthActInfo(); })
{
    m_hostSeatEvents->OnUserChange = [this](IZRSeat*, IZRUser* host) { OnHostChange(host); };
    m_gameEvents->OnTruthActGameCallBack = [this](IZRTruthActGameMgr* source, int32_t)
    {
        if (source && source->GetNowUid())
            m_screen.Open(this, [this] { return CreateGameCtrl(); });
    };
}

void ZRTruthActGamePlugin::OnInit()
{
    m_game = Util::Core::GetService<IZRTruthActGameMgr>();
    const auto room = GetRoom();
    if (!m_game || !room)
        return;
    m_game->SetRoomID(room->GetId());
    m_game->SetRoom(room);
    m_gameEvents.SetEvtSrc(m_game);
    m_firstQuery.SetTimeout(firstQueryDelay);

    const auto seats = room->GetDatingList();
    if (const auto hostSeat = seats ? seats->GetHostSeat() : nullptr)
    {
        m_hostSeatEvents.SetEvtSrc(hostSeat);
        OnHostChange(hostSeat->GetUser());
    }
}

void ZRTruthActGamePlugin::OnUninit()
{
    m_firstQuery.Erase();
    m_gameEvents.ResetEvtSrc();
    m_hostSeatEvents.ResetEvtSrc();
    if (m_game)
        m_game->SetRoom(nullptr);
}

void ZRTruthActGamePlugin::OnHostChange(IZRUser* host)
{
    m_game->RequestBalance();
    Note(host ? u"主持人上台" : u"主持人下台");
    if (const auto screen = m_screen.Get())
        screen->OnHostChange();
}

ComPtr<ZRTruthActGameCtrl> ZRTruthActGamePlugin::CreateGameCtrl()
{
    const auto bigScreen = GetPluginCenter()->GetRegion(ZRRegion::BigScreen);
    const auto page = bigScreen ? bigScreen->FindByName(u"SelfIntroPage") : nullptr;
    const auto screen = Make<ZRTruthActGameCtrl>();
    screen->SetPlugin(this);
    return page && SUCCEEDED(screen->Create(page)) ? screen : nullptr;
}

void ZRTruthActGamePlugin::ShowQuestions()
{
    if (const auto open = m_questions.Get())
        return open->TurnToClicked();
    const auto build = [this]() -> ComPtr<IAskingQuesListWnd>
    {
        const auto params = Make<IKZData>();
        params->Set("type", int32_t(ZRUtil::Kernel::IsSelfHost(GetRoom())));
        const auto window = Make<AskingQuesListWnd>();
        if (FAILED(window->Create(ZRAppUtil::GetMainWnd(this), params)))
            return nullptr;
        Note(u"创建成功，显示tips");
        return window;
    };
    m_questions.Open(this, build);
}
