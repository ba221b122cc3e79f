/*
 * Plays a recorded battle and checks the HUD against it. The tests raise a battle event or press a
 * button, let the battle go on, and then read the texts or what was reported back.
 */
#include <gmock/gmock.h>

#include "battle/commands/command_report.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/bsyz/bsyz_data.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/shared_events.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/hud/hud_blocks.h"

namespace game {
namespace {

struct BsyzHudTest : HudTest {
    BsyzHudTest() : HudTest(Recorded("bsyz_won"), 900) {}
};

// Each hit is seen at once, and nothing is offered that this battle doesn't have.
TEST_F(BsyzHudTest, TellsHowMuchOfTheCrystalIsLeft) {
    const BaseHpBlock& base = *BattleHud::Current()->base_hp;
    // Read from the battle instead of written down, so the test holds whatever the recording has
    // left at this point; only the difference of 70 matters.
    const int32_t before = BSYZGameDataInBattleManager::Instance().GetCurrentHP();
    EXPECT_EQ(base.hp_text->Value(), std::to_string(before));
    EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(false, 70);
    GoOn(1);
    EXPECT_EQ(base.hp_text->Value(), std::to_string(before - 70));
    for (const char* absent :
         {"soul_shop_level_up_button", "challenge_button", "population_level_up_cost_gold"})
        EXPECT_FALSE(Seen(absent)) << absent;
}

// It comes with the waves; servers that know another way may still take the command.
TEST_F(BsyzHudTest, TellsWhenThereWillBeMoreRoom) {
    std::vector<std::string> told;
    std::vector<FrameSyncActionType> done;
    // Both listeners are in place before the press, or what it causes at once would be missed.
    Hear(EVENT_DEFINE::TIPS,
         Callback<void(std::string)>([&](const std::string& text) { told.push_back(text); }));
    Hear(EVENT_DEFINE::COMMAND_REFUSED,
         Callback<void(FrameSyncActionType, Refusal)>(
             [&](FrameSyncActionType command, Refusal) { done.push_back(command); }));
    Press("population_level_up_button");
    GoOn();
    // The command does reach the battle and is refused there, yet the player reads a single tip:
    // the refusal must not add a second one.
    EXPECT_THAT(done, testing::ElementsAre(FrameSyncActionType::population_level_up));
    EXPECT_EQ(told.size(), 1u) << "and nothing of a refusal";
}

}  // namespace
}  // namespace game
