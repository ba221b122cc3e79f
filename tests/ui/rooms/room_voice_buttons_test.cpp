#include "ui/rooms/room_voice_buttons.h"

#include <gmock/gmock.h>

#include "app/chat/voice/room_voice.h"
#include "app/states/state_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/text/text_of.h"
#include "config/constants/shared_events.h"
#include "engine/io/device.h"
#include "engine/templates/view_template.h"
#include "net/messages/chat.h"
#include "tests/app/chat/told_voice_engine.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

class RoomVoiceButtonsTest : public ScreenTest {
  protected:
    RoomVoiceButtonsTest() {
        voice.UseEngine(std::make_unique<ToldEngine>(told));
        engine::Device().microphone = "somebody";
        BattleReadyManager::Instance().room_id = 7;
    }
    ~RoomVoiceButtonsTest() override {
        engine::Device().microphone.clear();
        BattleReadyManager::Instance().room_id = -1;
    }
    void Pass(double seconds) {
        runtime.Frame(seconds);
        runtime.Frame();
    }

    std::vector<std::string> told;
    RoomVoice& voice = RoomVoice::Current();
    RoomVoiceButtons& buttons = engine::MakeView<RoomVoiceButtons>(SceneObject::Make("buttons", root));
};

TEST_F(RoomVoiceButtonsTest, WhoIsAloneForAWhileTalksNoMore) {
    buttons.SetMembers(2);
    Press(buttons.mic_button);
    ASSERT_TRUE(voice.MicOpen());
    buttons.SetMembers(1);
    Pass(4.5);
    buttons.SetMembers(2);  // somebody comes in time
    Pass(5);
    EXPECT_TRUE(voice.MicOpen());

    buttons.SetMembers(1);
    Pass(4.5);
    EXPECT_TRUE(voice.MicOpen());
    buttons.SetMembers(1);  // something else has changed
    Pass(1);
    EXPECT_EQ(voice.State(), 0);
}

TEST_F(RoomVoiceButtonsTest, WhoCantSpeakReadsWhy) {
    std::string tip;
    Hear(EVENT_DEFINE::TIPS, engine::Callback<void(std::string_view)>([&](auto text) { tip = text; }));
    SettingManager::Instance().Change(Option::is_has_voice_mic, 0);
    buttons.SetMembers(2);
    Press(buttons.mic_button);
    EXPECT_FALSE(voice.MicOpen());
    EXPECT_EQ(tip, TextOf("CHAT_MICROPHONE_OFF"));
}

TEST_F(RoomVoiceButtonsTest, MarksAreRightAgainAfterACut) {
    runtime.Frame();
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    runtime.Frame();
    EXPECT_THAT(sent, testing::Contains(C2S_MESSAGE_TYPE::CHANGE_VOICE_STATE));
}

TEST_F(RoomVoiceButtonsTest, WhoHasLeftTalksOnElsewhere) {
    buttons.SetMembers(1);
    buttons.Object().SetActive(false);
    voice.Enter({.room = 8, .members = 2});
    voice.SetMic(true);
    Pass(6);
    EXPECT_TRUE(voice.MicOpen());
}

}  // namespace
}  // namespace game
