#include <gmock/gmock.h>

#include "app/chat/voice/game_voice_manager.h"
#include "app/trials/hear.h"
#include "engine/audio/audio_clip.h"
#include "engine/io/device.h"
#include "engine/templates/view_template.h"
#include "net/messages/profile.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/profile/sound_recording_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;

struct SoundRecordingTest : ScreenTest {
    SoundRecordingTest() {
        LoadScene("main");
        const std::string file = folder / "voice.ogg";
        engine::WriteFile(file, engine::EncodeVoice({8000, 1, std::vector<int16_t>(4000, 9000)}));
        engine::Device().microphone = file;
        HallScreens::Open<SoundRecordingUI>(
            [this](SoundRecordingUI& window) { window.OpenIntroduction(true, [this] { ++closed; }); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<SoundRecordingUI>().Active(); }));
    }
    ~SoundRecordingTest() override {
        engine::Device().microphone.clear();
        voices.StopVoice();
    }
    SoundRecordingUI& Recorder() { return *HallScreens::Held<SoundRecordingUI>(); }
    void Pass(double seconds) {
        runtime.Frame(seconds);
        voices.MainThreadUpdate();
    }
    void StartRecording() {
        Press(Recorder().btn_start);
        ASSERT_TRUE(Wait([&] { return voices.Engine().IsRecording(); }));
        WaitForNextTap();
    }
    // As soon as the file is there.
    void Send() {
        const auto count = [this] {
            return std::ranges::count(sent, C2S_MESSAGE_TYPE::USER_UPLOAD_SOUND.id);
        };
        const auto before = count();
        EXPECT_TRUE(Await([&] {
            Press(Recorder().btn_upload);
            WaitForNextTap();
            return count() > before;
        }));
    }

    const test::TemporaryFolder folder;
    GameVoiceManager& voices = GameVoiceManager::Instance();
    int closed = 0;
};

TEST_F(SoundRecordingTest, RecordsForNineSecondsAndSends) {
    EXPECT_FALSE(Recorder().btn_upload->Interactable());
    StartRecording();
    Pass(20);
    EXPECT_EQ(Recorder().time_text->Value(), "00:09:00");
    EXPECT_FALSE(voices.Engine().IsRecording());
    EXPECT_TRUE(Recorder().btn_play.Active());
    Send();
    game::Hear(S2C_MESSAGE_TYPE::USER_UPLOAD_SOUND, {.path = "voice"});
    EXPECT_FALSE(HallScreens::Held<SoundRecordingUI>().Active());
    EXPECT_EQ(closed, 1);
}

TEST_F(SoundRecordingTest, TheNextOneCanBeSentBeforeTheAnswer) {
    for (int recording = 0; recording < 2; ++recording) {
        Recorder().OpenIntroduction(true, {});
        StartRecording();
        Pass(20);
        Send();
        Recorder().Close();
    }
}

TEST_F(SoundRecordingTest, WhoeverLeavesIsNotHeardAnyMore) {
    Press(Recorder().btn_remove);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::DELETE_SOUND.id));
    EXPECT_FALSE(Recorder().btn_remove.Active());
    WaitForNextTap();
    StartRecording();
    Recorder().Close();
    EXPECT_FALSE(voices.Engine().IsRecording());
    EXPECT_THAT(sent, Not(Contains(C2S_MESSAGE_TYPE::USER_UPLOAD_SOUND.id)));
}

TEST_F(SoundRecordingTest, WithoutAMicrophoneTheButtonSaysSo) {
    engine::Device().microphone = folder / "none.ogg";
    Press(Recorder().btn_start);
    runtime.Frame();
    EXPECT_FALSE(voices.Engine().IsRecording());
    EXPECT_TRUE(Recorder().btn_start->Visible());
}

TEST_F(SoundRecordingTest, AnIntroductionIsHeardOnceAtATime) {
    Recorder().Close();
    SceneObject& object = SceneObject::Make("voice", root);
    object.SetActive(false);
    auto& player = engine::MakeView<SoundRecordingPlayUI>(object);
    player.InitData(S2C_SimplePannel{.session_id = 7});
    EXPECT_FALSE(object.Active()) << "he has said nothing";
    player.InitData({.session_id = 7, .sound = {.path = "voice", .seconds = 5, .time = 1}});
    EXPECT_EQ(player.time_text->Value(), "5'");
    Press(player.btn_play);
    EXPECT_TRUE(player.is_play);
    EXPECT_TRUE(voices.IsPlaying());
    player.InitData({.session_id = 7, .sound = {.path = "voice", .seconds = 5, .time = 1}, .like_count = 3});
    EXPECT_TRUE(player.is_play && voices.IsPlaying()) << "his page is only drawn anew";
    voices.PlayVoice("another.silk", "another");
    EXPECT_FALSE(player.is_play) << "somebody else speaks";
    EXPECT_EQ(player.time_text->Value(), "5'");
    EVENT_DEFINE::EVENT_STARTPLAYSOUND.Raise(7);
    EXPECT_TRUE(player.is_play);
    Pass(5);
    EXPECT_FALSE(player.is_play) << "only time ends what scripts play";
    EXPECT_EQ(player.time_text->Value(), "5'");
    WaitForNextTap();
    Press(player.btn_play);
    object.SetActive(false);
    EXPECT_FALSE(voices.IsPlaying());
}

}  // namespace
}  // namespace game
