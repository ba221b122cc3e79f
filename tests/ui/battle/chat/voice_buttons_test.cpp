#include "ui/battle/chat/voice_buttons.h"

#include <gmock/gmock.h>

#include "app/chat/voice/room_voice.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "tests/app/chat/told_voice_engine.h"
#include "tests/ui/battle/hud_test.h"

namespace game {
namespace {

struct BattleWithVoices {
    const char* recording;
    int32_t room;  // of the server; below 1: it's fought on this machine
    bool has_buttons;
};

class BattleVoiceTest : public HudTest, public testing::WithParamInterface<BattleWithVoices> {
  protected:
    BattleVoiceTest() : HudTest(Recorded(GetParam().recording), 60) {
        RoomVoice::Current().UseEngine(std::make_unique<ToldEngine>(told));
        BattleReadyManager::Instance().room_id = GetParam().room;
        BattleHud::Current()->Object().SetActive(false);
        BattleHud::Current()->Object().SetActive(true);
        GoOn();
        told.clear();
    }
    ~BattleVoiceTest() override {
        RoomVoice::Current().UseEngine(std::make_unique<GameVoiceRuntimeNoVoice>());
        BattleReadyManager::Instance().room_id = -1;
    }

    std::vector<std::string> told;
};

TEST_P(BattleVoiceTest, FriendsHaveButtonsAndNobodyTalksToHimself) {
    ASSERT_EQ(Seen("mic_button") != nullptr, GetParam().has_buttons);
    if (!GetParam().has_buttons) return;
    Press("mic_button");
    EXPECT_THAT(told, testing::IsEmpty());
    EXPECT_FALSE(RoomVoice::Current().MicOpen());
}

INSTANTIATE_TEST_SUITE_P(Modes, BattleVoiceTest,
                         testing::Values(BattleWithVoices{"gve_won", 7, true},
                                         BattleWithVoices{"endless_won", 7, true},
                                         BattleWithVoices{"bsyz_won", 7, true},
                                         BattleWithVoices{"gve_won", -999, false},
                                         BattleWithVoices{"pvp_team_won", 7, false}));

}  // namespace
}  // namespace game
