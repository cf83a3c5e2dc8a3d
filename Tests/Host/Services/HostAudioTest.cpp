#include "Host/Services/HostVoices.h"
#include "Tests/Fixtures/HostTest.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST_F(HostTest, AudioObjectsKeepTheirStatesAndTellOfRealChanges)
{
    const auto room = host.core->GetAVMgr()->GetRoomAV(10888);
    std::vector<std::string> changes;
    const auto listenTo = [&](EventSink<IAudioLogicEvt>& sink, IUnknown* source, std::string name)
    {
        sink->OnMultiTypeStateChange = [&changes, name](IAudioLogic*, uint32_t type, int32_t value, int32_t)
        { changes.push_back(name + std::to_string(type) + "=" + std::to_string(value)); };
        sink->DeviceChanged = [&changes, name](IAudioLogic* audio, std::string_view device) {
            changes.push_back(name + std::string(device) + " of " +
                              std::to_string(audio->GetDevices().size()));
        };
        EXPECT_TRUE(sink.SetEvtSrc(source));
    };
    EventSink<IAudioLogicEvt> micSink, playerSink, guestSink;
    const auto self = room->GetUserAudio(host.settings.uid);
    const auto guest = room->GetUserAudio(2002);
    listenTo(micSink, self, "own ");
    listenTo(playerSink, room->GetAudioPlayer(), "playback ");
    listenTo(guestSink, guest, "guest ");

    EXPECT_FALSE(room->GetUserAudio(0));
    EXPECT_EQ(room->GetUserAudio(2002).Get(), guest.Get());
    EXPECT_EQ(Query<IUserAudioLogic>(guest)->GetUid(), 2002u);
    EXPECT_FALSE(Query<IUserAudioLogic>(self));
    EXPECT_TRUE(self->IsMultiTypeStateOn(AudioState::MicPresent));

    guest->SetEnabled(true);
    guest->SetEnabled(true);
    self->SetEnabled(true);
    self->SetEnabled(false);
    Query<IMicAudioLogic>(self)->SetVoiceOpen(true);
    Query<IMicAudioLogic>(self)->SetAccompany(true, u"player.exe");
    room->GetAudioPlayer()->SetEnabled(false);
    EXPECT_THAT(changes, ElementsAre("guest 1=1", "own 0=0", "own 1=1", "own 7=1", "playback 0=0"));

    changes.clear();
    host.settings.microphones.clear();
    host.audio->TellDevicesChanged();
    EXPECT_THAT(changes, ElementsAre("own 4=0", "own  of 0", "playback speaker1 of 2"));
}

TEST_F(HostTest, TheAudioSessionGoesUpAndDownFromTheLoop)
{
    const auto session = host.core->GetAVMgr()->GetRoomSession(10888);
    std::vector<int32_t> states;
    EventSink<ZRRoomAVSessionEvt> sink;
    sink->OnStateChange = [&](int32_t state) { states.push_back(state); };
    sink.SetEvtSrc(session);

    session->Start();
    session->Start();
    EXPECT_THAT(states, ElementsAre());
    Clock::Advance(0);
    session->Stop();
    session->Stop();
    Clock::Advance(0);
    EXPECT_THAT(states, ElementsAre(ZRRoomAVSession::Up, ZRRoomAVSession::Down));
}

TEST_F(HostTest, OnlyThoseWhoMayBeHeardSpeakAndTheyPause)
{
    const auto room = host.audio->Room(10888).av;
    const auto heard = room->FindUserAudio(2002);
    const auto silent = room->FindUserAudio(2003);
    heard->SetEnabled(true);
    const HostVoices voices(room);
    std::set<int32_t> states;
    for (int second = 0; second < 10; ++second)
    {
        Clock::Advance(1000);
        states.insert(heard->GetMultiTypeState(AudioState::Speaking));
        EXPECT_FALSE(silent->IsMultiTypeStateOn(AudioState::Speaking));
    }
    EXPECT_EQ(states.size(), 2u);
}
