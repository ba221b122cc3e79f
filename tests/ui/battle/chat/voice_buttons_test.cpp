#include "ui/battle/chat/voice_buttons.h"

#include <gmock/gmock.h>

#include "app/chat/voice/room_voice.h"
#include "app/stores/people/friends.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "engine/io/device.h"
#include "net/messages/chat.h"
#include "tests/app/chat/told_voice_engine.h"
#include "tests/ui/battle/hud_test.h"

namespace game {
namespace {

struct BattleWithVoices {
    const char* recording;
    int32_t room;  // of the server; below 1: it's fought on this machine
    bool has_buttons;
};

class VoicesInBattle : public HudTest {
  protected:
    VoicesInBattle(const char* recording, int32_t room) : HudTest(Recorded(recording), 60) {
        engine::Device().microphone = "somebody";
        RoomVoice::Current().UseEngine(std::make_unique<ToldEngine>(told));
        BattleReadyManager::Instance().room_id = room;
        ShowAgain();
        told.clear();
    }
    ~VoicesInBattle() override {
        RoomVoice::Current().UseEngine(std::make_unique<GameVoiceRuntimeNoVoice>());
        BattleReadyManager::Instance().room_id = -1;
        engine::Device().microphone.clear();
    }
    void ShowAgain() {
        BattleHud::Current()->Object().SetActive(false);
        BattleHud::Current()->Object().SetActive(true);
        GoOn();
    }

    std::vector<std::string> told;
};

class BattleVoiceTest : public VoicesInBattle, public testing::WithParamInterface<BattleWithVoices> {
  protected:
    BattleVoiceTest() : VoicesInBattle(GetParam().recording, GetParam().room) {}
};

TEST_P(BattleVoiceTest, FriendsHaveButtonsAndNobodyTalksToHimself) {
    EXPECT_THAT(sent, testing::Contains(C2S_MESSAGE_TYPE::CHANGE_VOICE_STATE_BATTLE));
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

struct BattleOfFriendsTest : VoicesInBattle {
    BattleOfFriendsTest() : VoicesInBattle("gve_robots", 7) {}
};

TEST_F(BattleOfFriendsTest, WhoSpokeInTheRoomIsAmongThemAgainButSilent) {
    Store<Friends>().mic_state = 1;
    ShowAgain();
    EXPECT_THAT(told, testing::ElementsAre("enter 7"));
    EXPECT_EQ(RoomVoice::Current().State(), 0);
    Press("mic_button");
    EXPECT_THAT(told, testing::ElementsAre("enter 7", "mic", "speaker"));
    Press("speaker_button");
    EXPECT_EQ(told.back(), "exit");
    EXPECT_EQ(Store<Friends>().mic_state, 1) << "what he does here is for this battle";
}

}  // namespace
}  // namespace game
