#include <gmock/gmock.h>

#include "battle/modes/wave_events.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/notices/final_damage_ui.h"

namespace game {
namespace {

TEST_F(WorkshopTest, TheLastBossIsCountedDownTo) {
    const FinalDamageUI& warning = *Hud().final_damage_ui;
    EVENT_DEFINE::BATTLE_TIP_FINAL_DAMAGE_ENEMY.Raise(60);
    runtime.Frame(0.5);
    EXPECT_THAT(warning.state_text_1->Value(), testing::StartsWith("2秒"));
    runtime.Frame(1);
    runtime.Frame(0.4);
    EXPECT_THAT(warning.state_text_1->Value(), testing::StartsWith("0秒"));
    runtime.Frame(0.6);
    EXPECT_FALSE(warning.state_1.Active());
    EXPECT_TRUE(warning.state_2.Active());
    for (int second = 0; second < 4; ++second) runtime.Frame(1);
    EXPECT_FALSE(warning.Object().Active());
}

}  // namespace
}  // namespace game
