#include "ui/battle/chat/voice_buttons.h"

#include <gmock/gmock.h>

#include "app/chat/voice/room_voice.h"
#include "tests/app/chat/told_voice_engine.h"
#include "tests/ui/battle/hud_test.h"

namespace game {
namespace {

// A battle in which team mates can talk, by its recording.
class BattleVoiceTest : public HudTest, public testing::WithParamInterface<const char*> {
  protected:
    BattleVoiceTest() : HudTest(Recorded(GetParam()), 60) {
        RoomVoice::Current().UseEngine(std::make_unique<ToldEngine>(told));
        BattleHud::Current()->voiceButtons.SetActive(false);
        BattleHud::Current()->voiceButtons.SetActive(true);
        told.clear();
    }
    ~BattleVoiceTest() override {
        RoomVoice::Current().UseEngine(std::make_unique<GameVoiceRuntimeNoVoice>());
    }

    std::vector<std::string> told;
};

TEST_P(BattleVoiceTest, NobodyTalksToHimself) {
    Press("mic_button");
    EXPECT_THAT(told, testing::IsEmpty());
    EXPECT_FALSE(RoomVoice::Current().MicOpen());
}

INSTANTIATE_TEST_SUITE_P(Modes, BattleVoiceTest, testing::Values("gve_won", "endless_won", "bsyz_won"));

}  // namespace
}  // namespace game
