#include <gmock/gmock.h>

#include "app/chat/voice/game_voice_manager.h"
#include "app/services/setting_manager.h"
#include "engine/audio/audio_clip.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

// A voice that says the same again and again.
class GameVoiceTest : public ScreenTest {
  protected:
    GameVoiceTest() {
        const engine::Sound tone{8000, 1, std::vector<int16_t>(4000, 9000)};
        const std::string file = folder / "voice.ogg";
        engine::WriteFile(file, engine::EncodeVoice(tone));
        engine::Device().microphone = file;
    }
    ~GameVoiceTest() override {
        engine::Device().microphone.clear();
        voices.StopVoice();
    }
    // Its path.
    std::string Record(double seconds) {
        EXPECT_EQ(voices.Engine().StartRecording(), 0);
        runtime.Frame(seconds);
        int32_t code = -1;
        const Callback<void(int32_t, const std::string&)> note = [&](int32_t told, const std::string&) {
            code = told;
        };
        voices.Engine().OnRecordFileComplete.Add(note);
        const std::string path = voices.Engine().StopRecording();
        EXPECT_TRUE(Await([&] { return code >= 0; }));
        voices.Engine().OnRecordFileComplete.Remove(note);
        EXPECT_EQ(code, 0);
        return path;
    }
    void Pass(double seconds) {
        runtime.Frame(seconds);
        voices.MainThreadUpdate();
    }

    const test::TemporaryFolder folder;
    GameVoiceManager& voices = GameVoiceManager::Instance();
};

TEST_F(GameVoiceTest, RecordsAndPlaysForAsLongAsItLasts) {
    const std::string path = Record(2.9);
    EXPECT_EQ(voices.Engine().GetDuration(path), 2) << "whole seconds";
    const std::string name = path.substr(path.rfind('/') + 1);
    EXPECT_TRUE(name.starts_with("812_")) << name;
    EXPECT_NE(Record(0.5), path) << "in the same second";

    voices.PlayVoice(name, "nowhere");
    EXPECT_EQ(voices.Speaking(), name);
    ASSERT_TRUE(Await([&] {
        Pass(0);
        return voices.Engine().GetSpeakerLevel() > 10;
    }));
    Pass(2.5);
    EXPECT_NEAR(voices.Engine().GetPlayed(), 2.5 / 2.9, 0.05);
    Pass(0.5);
    EXPECT_FALSE(voices.IsPlaying());

    // Who is called off leaves nothing. Nobody hears others while he speaks, nor goes on hearing them.
    voices.PlayVoice(name, "nowhere");
    voices.Engine().StartRecording();
    EXPECT_FALSE(voices.IsPlaying());
    voices.Engine().CancelRecording();
    EXPECT_EQ(voices.Engine().StopRecording(), "");
}

TEST_F(GameVoiceTest, RecordsAsLoudAsThePlayerWants) {
    SettingManager& settings = SettingManager::Instance();
    const auto loudest = [&] {
        const auto sound = engine::DecodeSound(engine::ReadFile(Record(1)).value());
        return static_cast<float>(std::ranges::max(sound->samples));
    };
    const float usual = loudest();
    settings.Change(Volume::mic_volume, 0.25f);
    EXPECT_NEAR(loudest() / usual, 0.5f, 0.1f);
    settings.Change(Volume::mic_volume, 0.5f);
    EXPECT_EQ(voices.WhyNotSpeak(), "");
    settings.Change(Option::is_has_voice_mic, 0);
    EXPECT_EQ(voices.WhyNotSpeak(), "CHAT_MICROPHONE_OFF");
    settings.Change(Option::is_has_voice_mic, 1);
}

// Names and addresses come from other players.
TEST_F(GameVoiceTest, FetchesOnlyWhatTheServerKeepsUntrusted) {
    for (const char* name : {"../preferences", "", "a/b.silk"}) {
        voices.PlayVoice(name, "voice");
        EXPECT_FALSE(voices.IsPlaying()) << name;
    }
    for (const char* url :
         {"", "http://elsewhere/x", "//elsewhere/x", "../x", "a/../../x", "x@elsewhere", "x?y"}) {
        voices.PlayVoice("20_1.silk", url);
        EXPECT_FALSE(voices.IsPlaying()) << url;
    }
    engine::WriteTextFile(GameVoiceManager::PathOf("20_2.silk"), "no sound");
    voices.PlayVoice("20_2.silk", "x");
    EXPECT_TRUE(Await([&] { return !voices.IsPlaying(); }));
    EXPECT_FALSE(engine::FileExists(GameVoiceManager::PathOf("20_2.silk"))) << "to be fetched anew";
}

}  // namespace
}  // namespace game
