#include "Tests/Fixtures/WholeProgram.h"

#include "Platform/Core/Files.h"
#include "Platform/Core/HttpDownload.h"
#include "Platform/Core/Paths.h"
#include "Platform/Core/StringTable.h"
#include "Platform/Gui/IQVButton.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/FileDialog.h"
#include "Platform/Windows/Shell.h"
#include "Tests/Fixtures/GuiDriver.h"
#include "Tests/Fixtures/HttpReceiver.h"
#include "Tests/Fixtures/OpenWindows.h"
#include "Tests/Fixtures/Reach.h"
#include "Tests/Platform/Graphics/Pictures.h"
#include "VUdod/Base/Util/Env.h"
#include "ZRMain_old/App/Include/ZRPayment.h"
#include "ZRMain_old/Module.h"

#include <QAbstractEventDispatcher>
#include <QTimer>

#include <ranges>

namespace
{
constexpr int64_t moment = 200;

HostSettings WithGuides(HostSettings settings)
{
    settings.server.hasGuides = true;
    return settings;
}

std::u16string ProvidePhoto()
{
    const std::u16string file = FS::GetAppDataFolder() + u"/photo.png";
    FS::WriteFile(file, PlainPicture(0xFF3399CC, 400));
    return file;
}
} // namespace

WholeProgram::WholeProgram(const HostSettings& settings, uint32_t seed)
    : server(WithGuides(settings).server),
      line(server, seed),
      host(WithGuides(settings), DllGetClassObject, server, line),
      window(FindWindow(u"HostWnd")),
      m_uid(settings.uid)
{
    SetLinkOpener([](std::u16string_view) { return true; });
    CKZFileDialog::SetChooser(ProvidePhoto);
    window->Show();
    host.Open(settings.room);
}

WholeProgram::~WholeProgram()
{
    window->Close();
    CKZFileDialog::SetChooser(nullptr);
    SetLinkOpener(nullptr);
    // The program never resets these, since a process usually has only one program.
    KZResetStrings();
    ZRPaySwitch::SetGiftSwitch(false);
    ZRUtil::Env::Forget();
}

void WholeProgram::LeavePagesEmpty(bool isEmpty)
{
    FS::WriteFile(ZRUtil::Env::GetEnvIniPath(), isEmpty ? "[Env]\nWebViewMode=1" : "");
    ZRUtil::Env::Forget();
}

// --- Time

void WholeProgram::Pass(int64_t milliseconds)
{
    bool isOver = false;
    loop.PostDelayedTask([&] { isOver = true; }, milliseconds);
    loop.RunUntil([&] { return isOver; });
}

void WholeProgram::Settle()
{
    // Painting starts downloads of pictures, and those that have come are painted in turn.
    do
    {
        TurnUntil(loop, [] { return !CKZHttpDownload::IsAnyRunning(); });
        loop.RunPending();
        loop.RunPending();
    } while (CKZHttpDownload::IsAnyRunning());
}

// --- Steps

void WholeProgram::TakeSteps(const std::function<bool()>& step)
{
    bool isOver = false;
    TakeStepsIn(nullptr, step, isOver);
}

// Returns when the modal window has gone, so that its run can end and the step that opened it go on.
void WholeProgram::TakeStepsIn(IQVWin* modal, const std::function<bool()>& step, bool& isOver)
{
    const auto known = Reach::Modals();
    const auto findNewModal = [&]() -> ComPtr<IQVWin>
    {
        for (const auto& each : Reach::Modals() | std::views::reverse)
            if (std::ranges::find(known, each.Get(), &ComPtr<IQVWin>::Get) == known.end())
                return each;
        return nullptr;
    };
    bool isInside = false;
    QTimer goIn;
    goIn.setSingleShot(true);
    goIn.callOnTimeout(
        [&]
        {
            isInside = true;
            if (const auto opened = findNewModal())
                TakeStepsIn(opened, step, isOver);
            isInside = false;
        });
    QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, &goIn,
                     [&]
                     {
                         if (!isInside && findNewModal())
                             goIn.start(0);
                     });

    const auto goesOn = [&] { return !isOver && !loop.HasEnded() && !(modal && modal->IsDestroyed()); };
    for (Settle(); goesOn(); Settle())
        if (!step())
            isOver = true;
    if (modal && !modal->IsDestroyed() && !modal->Close())
        modal->Destroy();
}

void WholeProgram::Perform(const std::vector<Step>& steps)
{
    // Time passes before each step, and after the last.
    size_t half = 0;
    TakeSteps(
        [&]
        {
            if (const size_t now = half++; now % 2)
                steps[now / 2]();
            else
                Pass(moment);
            return half <= 2 * steps.size();
        });
}

// --- What a person does

bool WholeProgram::Click(IQVElement& element)
{
    const auto point = Reach::PointOf(element);
    if (!point)
        return false;
    GuiDriver hand(element.GetOwnerWin());
    hand.Move(*point);
    hand.Press();
    hand.Release();
    return true;
}

bool WholeProgram::Click(std::u16string_view name, const std::string& within)
{
    for (const auto& each : Reach::Windows() | std::views::reverse)
        for (const auto& element : Reach::Elements(*each))
            if (element->GetName() == name && Reach::PathOf(*element).find(within) != std::string::npos &&
                Click(*element))
                return true;
    return false;
}

std::vector<ComPtr<IQVElement>> WholeProgram::ButtonsOf(IQVWin& where) const
{
    auto buttons = Reach::Elements(where);
    std::erase_if(buttons,
                  [&](const auto& each)
                  {
                      const bool isOfProgram =
                          &where == window.Get() &&
                          (each->GetName() == u"closebutton" || each->GetName() == u"minimizebutton");
                      return isOfProgram || !Query<IQVButton>(each) || !Reach::PointOf(*each);
                  });
    return buttons;
}

// A pop-up or a layer may hide one of the regions.
bool WholeProgram::IsRoomFree() const
{
    const auto isInReach = [this](std::u16string_view name)
    {
        const auto region = window->FindByName(name);
        return region && Reach::PointOf(*region);
    };
    constexpr std::u16string_view regions[] = {u"Profile", u"BigScreen", u"VipSeats", u"Gift", u"RightPanel"};
    return Reach::Modals().empty() && std::ranges::count_if(regions, isInReach) >= 4;
}

void WholeProgram::TryToFreeRoom()
{
    const auto roll = [this](size_t count) { return m_dice() % count; };
    const auto windows = Reach::Windows();
    if (windows.empty() || roll(3) == 0)
        return Pass(5 * moment);
    if (Click(u"TryAgain") || (!window->FindByName(u"Hall")->IsHidden() && Click(u"TB_Room")))
        return;

    const auto tried = roll(2) ? windows.back() : windows[roll(windows.size())];
    const auto buttons = ButtonsOf(*tried);
    const auto closer = std::ranges::find_if(
        buttons, [](const auto& each)
        { return Util::Text::ToLower(each->GetName()).find(u"close") != std::u16string::npos; });
    if (closer != buttons.end() && roll(4))
        Click(**closer);
    else if (!buttons.empty() && roll(2))
        Click(*buttons[roll(buttons.size())]);
    else
        GuiDriver(tried).Key(QVKey::Escape);
}

bool WholeProgram::ClearTheWay()
{
    constexpr int32_t mostAttempts = 150;
    constexpr int32_t calmMoments = 15; // one guide or offer may follow the other
    int32_t attempts = 0;
    int32_t calm = 0;
    TakeSteps(
        [&]
        {
            calm = IsRoomFree() ? calm + 1 : 0;
            if (calm)
                Pass(moment);
            else if (++attempts < mostAttempts)
                TryToFreeRoom();
            return calm < calmMoments && attempts < mostAttempts;
        });
    return calm >= calmMoments;
}
