#include "app/chat/voice/room_voice.h"

#include <SDL.h>
#include <gmock/gmock.h>

#include "app/chat/voice/game_voice_manager.h"
#include "app/chat/voice/game_voice_runtime_sdk.h"
#include "app/stores/people/friends.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/sound_device.h"
#include "engine/io/device.h"
#include "engine/render/host.h"
#include "net/messages/chat.h"
#include "tests/app/chat/told_voice_engine.h"
#include "tests/support/temporary_folder.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using testing::ElementsAre;

class RoomVoiceTest : public ScreenTest {
  protected:
    RoomVoiceTest() {
        auto teller = std::make_unique<ToldEngine>(told);
        carrier = teller.get();
        voice.UseEngine(std::move(teller));
        engine::Device().microphone = "somebody";
        voice.trouble.Add(note_trouble);
    }
    ~RoomVoiceTest() override {
        voice.trouble.Remove(note_trouble);
        engine::Device().microphone.clear();
    }

    RoomVoice& voice = RoomVoice::Current();
    std::vector<std::string> told;
    std::string tip;  // its key
    const engine::Callback<void(std::string_view)> note_trouble = [this](std::string_view key) { tip = key; };
    ToldEngine* carrier = nullptr;
};

TEST_F(RoomVoiceTest, WhoTalksHearsTheOthersAndWhoHearsNobodyLeaves) {
    EXPECT_FALSE(voice.Enter({.room = 7, .members = 1})) << "with himself";
    voice.SetMic(true);
    EXPECT_FALSE(voice.MicOpen());
    EXPECT_THAT(told, ElementsAre());

    ASSERT_TRUE(voice.Enter({.room = 7, .members = 2, .is_battle = true}));
    voice.SetMic(true);
    EXPECT_TRUE(voice.SpeakerOpen());
    EXPECT_TRUE(voice.Enter({.room = 7, .members = 1, .is_battle = true})) << "though the other has left";
    voice.SetSpeaker(false);
    EXPECT_FALSE(voice.MicOpen());
    EXPECT_THAT(told, ElementsAre("enter 7", "mic", "speaker", "no mic", "no speaker", "exit"));

    sent.clear();
    runtime.Frame();
    runtime.Frame();
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::CHANGE_VOICE_STATE_BATTLE)) << "once, whatever he tried";
}

// His buttons say so, and so do the marks that others see.
TEST_F(RoomVoiceTest, WhatIsSwitchedOffInTheSettingsIsOffInTheRoom) {
    constexpr int32_t none = 0, only_listens = 2;
    SettingManager& settings = SettingManager::Instance();
    voice.Enter({.room = 8, .members = 2});
    voice.SetMic(true);
    EXPECT_EQ(tip, "");
    settings.Change(Option::is_has_voice_mic, 0);
    EXPECT_EQ(voice.State(), only_listens);
    EXPECT_THAT(told, ElementsAre("enter 8", "mic", "speaker", "no mic", "speaker"));
    settings.Change(Option::is_has_voice_mic, 1);
    EXPECT_FALSE(voice.MicOpen()) << "nobody is heard who hasn't pressed anything";

    voice.SetMic(true);
    settings.Change(Option::is_has_voice, 0);
    EXPECT_EQ(voice.State(), none);
    EXPECT_EQ(told.back(), "exit");
    for (const auto open : {&RoomVoice::SetMic, &RoomVoice::SetSpeaker}) {
        voice.Enter({.room = 8, .members = 2});
        (voice.*open)(true);
        EXPECT_EQ(voice.State(), none);
        EXPECT_EQ(std::exchange(tip, ""), "CHAT_VOICE_OFF");
    }
}

TEST_F(RoomVoiceTest, WhoCantSpeakIsToldWhyAndOnlyListens) {
    const auto expect_listener = [&](std::string_view why) {
        EXPECT_FALSE(voice.MicOpen()) << why;
        EXPECT_TRUE(voice.SpeakerOpen()) << why;
        EXPECT_EQ(std::exchange(tip, ""), why);
    };
    voice.Enter({.room = 8, .members = 2});
    SettingManager::Instance().Change(Option::is_has_voice_mic, 0);
    voice.SetMic(true);
    expect_listener("CHAT_MICROPHONE_OFF");
    SettingManager::Instance().Change(Option::is_has_voice_mic, 1);

    voice.SetMic(true);
    EXPECT_TRUE(voice.MicOpen());
    carrier->OnMicRefused.Raise();
    expect_listener("CHAT_NO_MICROPHONE");
}

// He sees it, and so do the others. Each time he may try again.
TEST_F(RoomVoiceTest, WhatFailsOrEndsByItselfIsSwitchedOff) {
    const auto speak = [&] {
        told.clear();
        voice.Enter({.room = 8, .members = 2});
        voice.SetMic(true);
        EXPECT_EQ(told.front(), "enter 8");
        EXPECT_EQ(Store<Friends>().mic_state, 1);
        runtime.Frame();
        sent.clear();
    };
    const auto expect_end = [&] {
        EXPECT_EQ(voice.State(), 0);
        EXPECT_EQ(Store<Friends>().mic_state, 0) << "nor in the battle";
        EXPECT_EQ(told.back(), "exit");
        runtime.Frame();
        EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::CHANGE_VOICE_STATE));
    };
    speak();
    carrier->OnEnterRoomComplete.Raise(1);
    expect_end();
    EXPECT_EQ(tip, "KEY_ERROR_1");
    speak();
    carrier->OnExitRoomComplete.Raise();
    expect_end();
}

TEST_F(RoomVoiceTest, WhatIsSaidForTheChatIsNotForTheRoom) {
    const test::TemporaryFolder folder;
    engine::Device().microphone = folder / "voice.ogg";
    engine::WriteFile(folder / "voice.ogg", engine::EncodeVoice({8000, 1, std::vector<int16_t>(4000, 9000)}));
    voice.Enter({.room = 8, .members = 2});
    voice.SetMic(true);
    told.clear();
    IGameVoice& messages = GameVoiceManager::Instance().Engine();
    messages.StartRecording();
    EXPECT_THAT(told, ElementsAre("no mic"));
    runtime.Frame();
    EXPECT_TRUE(voice.MicOpen());
    messages.CancelRecording();
    runtime.Frame();
    EXPECT_THAT(told, ElementsAre("no mic", "mic", "speaker"));
}

TEST_F(RoomVoiceTest, RestsWhileTheWindowIsMinimized) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    const std::unique_ptr<engine::Host> window = engine::Host::OpenWindow("test", 200, 100);
    const auto tell = [&](uint8_t news) {
        SDL_Event event = {.type = SDL_WINDOWEVENT};
        event.window.event = news;
        SDL_PushEvent(&event);
        window->TakeInput();
        runtime.Frame();
    };
    voice.Enter({.room = 8, .members = 2});
    voice.SetMic(true);
    told.clear();
    tell(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_THAT(told, ElementsAre("no mic", "no speaker"));
    EXPECT_TRUE(voice.MicOpen()) << "for later";
    tell(SDL_WINDOWEVENT_RESTORED);
    EXPECT_THAT(told, ElementsAre("no mic", "no speaker", "mic", "speaker"));
}

// With sound devices, of which each opens only once.
class RoomMicrophoneTest : public RoomVoiceTest {
  protected:
    RoomMicrophoneTest() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        engine::UseSoundDevices(true);
        engine::Device().microphone.clear();
        voice.UseEngine(std::make_unique<GameVoiceRuntimeSdk>());
        voice.Enter({.room = 8, .members = 2});
    }
    ~RoomMicrophoneTest() override {
        voice.UseEngine(std::make_unique<GameVoiceRuntimeNoVoice>());
        engine::UseSoundDevices(false);
    }

    IGameVoice& messages = GameVoiceManager::Instance().Engine();
};

// Whether the room has it by then, or is only about to.
TEST_F(RoomMicrophoneTest, IsFreeForTheChat) {
    for (int times = 0; times < 20; ++times) {
        voice.SetMic(true);
        EXPECT_EQ(messages.StartRecording(), 0);
        messages.CancelRecording();
        runtime.Frame();
        EXPECT_TRUE(voice.MicOpen());
    }
}

TEST_F(RoomMicrophoneTest, IsPulledOutWhileHeSpeaks) {
    constexpr SDL_AudioDeviceID first = 2;
    voice.SetMic(true);
    ASSERT_TRUE(Await([] { return SDL_GetAudioDeviceStatus(first) == SDL_AUDIO_PLAYING; }));
    runtime.Frame();
    EXPECT_TRUE(voice.MicOpen());
    engine::UseSoundDevices(false);
    EXPECT_TRUE(Await([&] {
        runtime.Frame();
        return !voice.MicOpen();
    }));
    EXPECT_EQ(tip, "CHAT_NO_MICROPHONE");
}

TEST_F(RoomMicrophoneTest, IsNotHeardInPlaceOfAFile) {
    const test::TemporaryFolder folder;
    engine::Device().microphone = folder / "no sound";
    engine::WriteFile(folder / "no sound", engine::Bytes(100));
    EXPECT_NE(messages.StartRecording(), 0);
    voice.SetMic(true);
    EXPECT_TRUE(Await([&] {
        runtime.Frame();
        return !voice.MicOpen();
    }));
    EXPECT_EQ(tip, "CHAT_NO_MICROPHONE");
}

}  // namespace
}  // namespace game
