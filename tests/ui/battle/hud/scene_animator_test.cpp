#include "ui/battle/hud/scene_animator.h"

#include "app/text/text_of.h"
#include "battle/players/player_events.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/hud/population_level_button.h"

namespace game {
namespace {

class SceneAnimatorTest : public HudTest {
  protected:
    SceneAnimatorTest() : HudTest(Recorded(), Recorded().frames - 1) {}
};

// Buying experience raises both events at once. What comes of them lies in the pool afterwards.
TEST_F(SceneAnimatorTest, TellsWhatMorePopulationBrings) {
    const SceneObject& block = BattleHud::Current()->population->Object();
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    const size_t before = block.Children().size();
    for (int time = 0; time < 2; ++time) {
        EVENT_DEFINE::POPULATION_LEVEL_UP(own).Raise();
        EVENT_DEFINE::ADD_POP_EXP(own).Raise(3);
        GoOn();
        ASSERT_EQ(block.Children().size(), before + 1);
        const auto* growth = BattleHud::Current()->Object().GetBelow<PopLevelUpSceneAnimator>();
        ASSERT_TRUE(growth);
        EXPECT_EQ(growth->text->Value(), "2");
        EXPECT_EQ(growth->txt_hero_step[1]->Value(), "40%");
        EXPECT_FALSE(growth->is_up[0].Active());
        EXPECT_TRUE(growth->is_up[2].Active());
        GoOn(50);
        EXPECT_TRUE(growth->Visible()) << "two seconds are not over";
        GoOn(15);
        EXPECT_FALSE(growth->Visible());
    }
}

class SiegeGrowthTest : public HudTest {
  protected:
    SiegeGrowthTest() : HudTest(Recorded("bsyz_won"), 900) {}
};

TEST_F(SiegeGrowthTest, TellsOfBetterOddsWhereNoRoomComes) {
    constexpr int32_t without_room = 2, longest = 9000;
    const auto grow_to = [&](int32_t level) {
        for (int frame = 0; frame < longest && Me().population_level() < level; ++frame) run->PlayOn();
        ASSERT_EQ(Me().population_level(), level);
        GoOn();
    };
    grow_to(without_room - 1);
    const PopulationLevelButton& button = *BattleHud::Current()->populationLevelButton;
    EXPECT_EQ(button.population_limit_text->Value(), "+0");

    grow_to(without_room);
    const auto* growth = BattleHud::Current()->Object().GetBelow<PopLevelUpSceneAnimator>();
    ASSERT_TRUE(growth);
    EXPECT_EQ(growth->text->Value(), "0");
}

}  // namespace
}  // namespace game
