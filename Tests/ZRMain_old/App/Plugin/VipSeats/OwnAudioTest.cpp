#include "Host/Services/HostVoices.h"
#include "Platform/Gui/IQVComboBox.h"
#include "Platform/Gui/IQVMenu.h"
#include "Platform/Gui/IQVSlider.h"
#include "Platform/Gui/Keys.h"
#include "Platform/Windows/Registry.h"
#include "Tests/Fixtures/FeatureTest.h"
#include "Tests/Fixtures/WhileModal.h"
#include "ZRMain_old/App/Plugin/VipSeats/Audio/MusicPlayerMgr.h"

using testing::ElementsAre;
using Util::Convert::Utf8FromWS;

class OwnAudioTest : public ScaledFeatureTest
{
protected:
    POINT PixelOf(IQVElement* element, double right, double down)
    {
        const RECT place = element->GetScreenRect();
        const RECT origin = element->GetOwnerWin()->GetScreenRect();
        return {place.left - origin.left + int32_t(right * place.Width()),
                place.top - origin.top + int32_t(down * place.Height())};
    }
    void ClickAt(GuiDriver& hand, IQVElement* element, double right, double down = 0.5)
    {
        hand.Move(PixelOf(element, right, down));
        hand.Press();
        hand.Release();
    }
    void Away()
    {
        person.Move(Find(u"RoomID"));
        Turn(600);
    }
    // A cut through the button, without the pointer on it.
    std::vector<uint32_t> Looks(std::u16string_view name)
    {
        Away();
        std::vector<uint32_t> pixels;
        for (const double right : {0.3, 0.36, 0.44, 0.5, 0.62})
            pixels.push_back(person.GetPixel(PixelOf(Find(name), right, right + 0.1)));
        return pixels;
    }
    void InSettings(const std::function<void(GuiDriver& hand)>& act)
    {
        host.messageBoxes->answer = nullptr;
        const WhileModal inside(
            [&](IQVWin& settings)
            {
                GuiDriver hand(&settings);
                act(hand);
                EXPECT_TRUE(settings.IsDestroyed());
            });
        person.Click(u"myAudioSetting");
    }
    // Makes the programs too.
    void Install(const std::string& registry, std::initializer_list<const char16_t*> programs)
    {
        const auto text = Util::Text::ReplaceAll(Util::Convert::WSFromUtf8(registry), u"~", folder.path);
        FS::WriteFile(GetRegistryFile(), Utf8FromWS(text));
        for (const char16_t* const program : programs)
            FS::WriteFile(folder.path + program, "never run");
    }
    ComPtr<IQVWin> OpenMenu()
    {
        ClickAt(person, Find(u"myAccompany"), 0.85);
        return person.GetPopup();
    }

    const ComPtr<HostRoomAV> av = host.audio->Room(10888).av;
};
INSTANTIATE_TEST_SUITE_P(At, OwnAudioTest, bothDensities);

TEST_P(OwnAudioTest, TheButtonsSwitchAndTheirPopUpsSetTheVolumes)
{
    FillRoom();
    EnterAsHost();
    av->player->SetVolume(30);
    const std::pair<std::u16string_view, IAudioLogic*> buttons[] = {{u"myMic", av->microphone},
                                                                    {u"myAudioPlayer", av->player}};
    for (const auto& [name, audio] : buttons)
    {
        SCOPED_TRACE(Utf8FromWS(name));
        const auto on = Looks(name);
        ASSERT_TRUE(audio->IsMultiTypeStateOn(AudioState::On));
        person.Click(name);
        EXPECT_FALSE(audio->IsMultiTypeStateOn(AudioState::On));
        EXPECT_NE(Looks(name), on);
        audio->SetEnabled(true);
        EXPECT_EQ(Looks(name), on) << "the host has switched it";

        person.Move(Find(name));
        Turn(500);
        const auto popup = Find(u"AudioVolumeCtrl");
        ASSERT_TRUE(IsSeen(popup));
        EXPECT_EQ(popup->GetScreenRect().left, Find(name)->GetScreenRect().left);
        EXPECT_EQ(popup->GetScreenRect().bottom, Find(name)->GetScreenRect().bottom);
        const auto slider = Find<IQVSlider>(u"audioVolume");
        EXPECT_EQ(slider->GetValue(), audio->GetVolume());
        person.Click(name);
        EXPECT_FALSE(audio->IsMultiTypeStateOn(AudioState::On)) << "a click under the pop-up";

        ClickAt(person, slider, 0.5, 0.5);
        EXPECT_NEAR(audio->GetVolume(), 50, 1);
        LeavePicture("Audio-volume-" + Utf8FromWS(name));
        // The pointer strays from the pop-up while it drags.
        person.Press();
        person.Move(PixelOf(slider, 4, name == u"myMic" ? -1 : 1.1));
        Turn(1000);
        EXPECT_TRUE(IsSeen(popup));
        EXPECT_EQ(audio->GetVolume(), name == u"myMic" ? 100 : 0);
        person.Release();
        EXPECT_FALSE(audio->IsMultiTypeStateOn(AudioState::On));
        Away();
        EXPECT_FALSE(IsSeen(popup));
    }
    EXPECT_EQ(av->microphone->GetVolume(), 100);

    const auto off = Looks(u"myMic");
    host.settings.microphones.clear();
    host.audio->TellDevicesChanged();
    EXPECT_NE(Looks(u"myMic"), off);
    person.Move(Find(u"myMic"));
    Turn(1000);
    person.Move(PixelOf(Find(u"myMic"), 0.6, 0.6));
    EXPECT_EQ(person.GetTooltip(), u"没有找到麦克风")
        << "also under the pop-up, and for a hand that is not still";
    LeavePicture("Audio-no-microphone");
}

TEST_P(OwnAudioTest, ThePopUpTakesNoClickFromItsButtonAndMakesNoneUp)
{
    Enter();
    person.Move(Find(u"myMic"));
    Turn(450);
    person.Press();
    Turn(100);
    ASSERT_TRUE(IsSeen(Find(u"AudioVolumeCtrl")));
    person.Release();
    EXPECT_FALSE(av->microphone->IsMultiTypeStateOn(AudioState::On)) << "it came up in the middle of a click";

    av->microphone->SetEnabled(true);
    person.Move(Find(u"audioVolume"));
    person.Press();
    person.Move(Find(u"myMic"));
    person.Release();
    EXPECT_EQ(av->microphone->GetVolume(), 0);
    EXPECT_TRUE(av->microphone->IsMultiTypeStateOn(AudioState::On)) << "a drag that ends on the button";
}

TEST_P(OwnAudioTest, VolumesActAtOnceAndDevicesWithConfirm)
{
    EnterAsHost();
    const auto list = [](GuiDriver& hand, std::u16string_view name)
    { return Query<IQVComboBox>(hand.Find(name)); };
    const auto chooseNext = [&](GuiDriver& hand, std::u16string_view name)
    {
        hand.Find(name)->SetFocus();
        hand.Key(QVKey::Down);
    };
    InSettings(
        [&](GuiDriver& hand)
        {
            ClickAt(hand, hand.Find(u"micVolume"), 0.5);
            ClickAt(hand, hand.Find(u"audioPlayerVolume"), 0.01);
            EXPECT_EQ(av->microphone->GetVolume(), 50);
            EXPECT_EQ(av->player->GetVolume(), 0);
            chooseNext(hand, u"micSelector");
            EXPECT_EQ(list(hand, u"micSelector")->GetText(), u"耳机麦克风");
            hand.LeavePicture("Audio-settings");
            hand.Click(u"closebutton");
        });
    EXPECT_EQ(av->microphone->GetCurrentDevice(), "mic1");

    InSettings(
        [&](GuiDriver& hand)
        {
            EXPECT_EQ(Query<IQVSlider>(hand.Find(u"micVolume"))->GetValue(), 50);
            chooseNext(hand, u"audioPlayerSelector");
            host.settings.speakers.insert(host.settings.speakers.begin() + 1, {"tv", u"电视"});
            host.audio->TellDevicesChanged();
            EXPECT_EQ(list(hand, u"audioPlayerSelector")->GetText(), u"内置扬声器");
            chooseNext(hand, u"audioPlayerSelector");
            chooseNext(hand, u"micSelector");
            hand.Click(u"confirm");
        });
    EXPECT_EQ(av->microphone->GetCurrentDevice(), "mic2");
    EXPECT_EQ(av->player->GetCurrentDevice(), "tv");

    InSettings([&](GuiDriver&) { session->Stop(); });
}

TEST_P(OwnAudioTest, TheHostPlaysMusicUntilTheSeatIsLeft)
{
    EnterAsHost();
    const auto silent = Looks(u"myAccompany");
    ClickAt(person, Find(u"myAccompany"), 0.3);
    EXPECT_THAT(TakeBoxes(), ElementsAre("没有找到音乐播放器"));
    const auto empty = OpenMenu();
    ASSERT_TRUE(empty->FindByName<IQVMenuItem>(u"NoMusicPlayer"));
    LeavePicture("Audio-no-players");
    GuiDriver(empty).Click(u"NoMusicPlayer");
    EXPECT_FALSE(empty->IsDestroyed()) << "that is no choice";
    empty->Close();

    Install("[HKEY_CURRENT_USER\\Software\\Tamsel]\nAppPath = ~\\t\n", {u"/t/Tamsel.exe", u"/t/Tamsel7.exe"});
    ClickAt(person, Find(u"myAccompany"), 0.3);
    EXPECT_EQ(av->microphone->GetAccompany(), folder.path + u"/t/Tamsel.exe");
    EXPECT_NE(Looks(u"myAccompany"), silent);

    GuiDriver(OpenMenu()).Click(u"Tamsel7");
    EXPECT_EQ(av->microphone->GetAccompany(), folder.path + u"/t/Tamsel7.exe");
    Find(u"myAccompany")->SetFocus();
    person.Key(QVKey::Space);
    EXPECT_FALSE(av->microphone->IsMultiTypeStateOn(AudioState::Accompany));
    ClickAt(person, Find(u"myAccompany"), 0.3);
    EXPECT_EQ(av->microphone->GetAccompany(), folder.path + u"/t/Tamsel7.exe") << "the choice is kept";

    auto menu = OpenMenu();
    EXPECT_TRUE(menu->FindByName<IQVMenuItem>(u"Tamsel7")->GetState() & IQVButton::Chosen);
    EXPECT_FALSE(menu->FindByName<IQVMenuItem>(u"Tamsel2012")->GetState() & IQVButton::Chosen);
    LeavePicture("Audio-players");
    GuiDriver hand(menu);
    hand.Move(POINT{3, 3});
    hand.Press();
    hand.Release();
    EXPECT_EQ(av->microphone->GetAccompany(), folder.path + u"/t/Tamsel7.exe") << "that was the menu's edge";
    Seat(hostUid, "Host", 0);
    Turn();
    EXPECT_TRUE(menu->IsDestroyed());
    EXPECT_FALSE(av->microphone->IsMultiTypeStateOn(AudioState::Accompany));
    EXPECT_FALSE(IsSeen(Find(u"myAccompany")));

    serverRoom.Sit(self, 0);
    Turn();
    ClickAt(person, Find(u"myAccompany"), 0.3);
    Turn();
    person.Move(Find(u"myMic"));
    Turn(500);
    const auto popup = Find(u"AudioVolumeCtrl");
    Find(u"myAccompany")->Fire(QVEvent::DropDownClick);
    menu = person.GetPopup();
    Leave();
    EXPECT_TRUE(menu->IsDestroyed() && popup->IsDestroyed());
    EXPECT_FALSE(av->microphone->IsMultiTypeStateOn(AudioState::Accompany));
}

TEST_P(OwnAudioTest, PlayersAreFoundUnderBothRootsWhereTheirProgramExists)
{
    setenv("ProgramFiles", Utf8FromWS(folder.path + u"/programs").c_str(), 1);
    const std::string tooLong = "~/" + std::string(130, 'w');
    FS::WriteFile(folder.path + u"/" + std::u16string(130, u'w') + u"/winamp.exe", "");
    Install(R"([HKEY_LOCAL_MACHINE\Software\SLVMUSIC]
               SLVMUSIC_HOME = ~\gone
               [HKEY_CURRENT_USER\software\slvmusic]
               slvmusic_home = %ProgramFiles%\savlo\
               [HKEY_LOCAL_MACHINE\Software\Microsoft\Windows\CurrentVersion\Uninstall\SlvMusic7]
               InstallLocation = ~\old
               [HKEY_LOCAL_MACHINE\Software\Microsoft\Windows\CurrentVersion\App Paths\Tamsil.exe]
               @ = ~\tamsil.exe
               [HKEY_LOCAL_MACHINE\Software\Microsoft\Windows\CurrentVersion\App Paths\TTPlayer.exe]
               @ = ~\old
               [HKEY_LOCAL_MACHINE\Software\Winamp]
               @ = )" +
                tooLong,
            {u"/programs/savlo/bin/SlvMusic.exe", u"/old/SlvMusic.exe", u"/tamsil.exe"});
    std::vector<std::string> found;
    for (const MusicPlayerInfo& player : MusicPlayerMgr::GetInstalledPlayers())
        found.push_back(Utf8FromWS(player.name) + Utf8FromWS(player.path.substr(folder.path.size())));
    EXPECT_THAT(found, ElementsAre("Tamsel/tamsil.exe", "SavloMusic/programs/savlo/bin/SlvMusic.exe",
                                   "SavloMusic/old/SlvMusic.exe"));
    MusicPlayerMgr::SelectPlayer(u"SavloMusic");
    EXPECT_EQ(MusicPlayerMgr::GetPlayerPath(), folder.path + u"/programs/savlo/bin/SlvMusic.exe");
    MusicPlayerMgr::SelectPlayer(u"Winamp");
    EXPECT_EQ(MusicPlayerMgr::GetPlayerPath(), folder.path + u"/tamsil.exe");
    unsetenv("ProgramFiles");
}

TEST_P(OwnAudioTest, TheOwnSeatHasWavesWhileVoiceAndMicrophoneAreOn)
{
    const HostVoices voices(av);
    Enter();
    serverRoom.Sit(self, 5);
    const auto hasWaves = [&]
    {
        Turn(4000);
        const auto wave = Find(u"maleVipRow")->GetChildren().front()->FindByName(u"aniFrame1");
        std::set<int32_t> widths;
        for (int step = 0; step < 20; ++step, Turn(100))
            widths.insert(wave->GetSize().cx);
        return widths.size() > 1;
    };
    EXPECT_FALSE(hasWaves());
    serverRoom.SetVoice(self, true);
    EXPECT_TRUE(hasWaves());
    av->microphone->SetState(6, 1);
    EXPECT_TRUE(hasWaves()) << "a state that means nothing to a seat";
    person.Click(u"myMic");
    EXPECT_FALSE(hasWaves());
}
