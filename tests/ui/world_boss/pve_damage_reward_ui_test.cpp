#include "ui/world_boss/pve_damage_reward_ui.h"

#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"

namespace game {
namespace {

TEST_F(ScreenTest, AStepTellsHowFarTheDamageHasCome) {
    auto& row = engine::MakeView<PveDamageRewardItem>(SceneObject::Make("row", root));
    const auto award = [](int64_t damage) {
        DamageAwardVo step;
        step.damage = damage;
        return step;
    };
    const DamageAwardVo first = award(1000), second = award(5000), third = award(20000);
    const struct {
        const DamageAwardVo* award;
        int64_t from, best, damage;
        float now, today;
        bool is_reached, is_current;
    } cases[] = {
        {&first, 0, 0, 3000, 1, 0, true, false},
        {&second, 1000, 0, 3000, 0.5f, 0, false, true},
        {&third, 5000, 6000, 3000, 0, 1.0f / 15, false, false},
        {&second, 1000, 6000, 0, 0, 1, true, false},  // this morning
        {&second, 1000, 0, 5000, 1, 0, true, true},
        {&first, 1000, 0, 900, 0, 0, false, false},  // a table with the same step twice
    };
    for (const auto& now : cases) {
        SCOPED_TRACE(&now - cases);
        row.SetData({.award = now.award, .from = now.from, .best = now.best});
        row.UpdateProgressBar(now.damage);
        EXPECT_NEAR(row.current_progress->Value(), now.now, 1e-5);
        EXPECT_NEAR(row.max_progress->Value(), now.today, 1e-5);
        EXPECT_EQ(row.can_receive.Active(), now.is_reached);
        EXPECT_EQ(row.jiantou_gob.Active(), now.is_current);
    }
    DamageAwardVo paid = award(50'000);
    paid.resource_rewards.Add() = {.type = 0, .count = 420};
    row.SetData({.award = &paid, .from = 1000});
    EXPECT_EQ(row.num->Value(), "420");
    row.SetData({});
    EXPECT_FALSE(row.show_gob.Active()) << "behind the last step";
}

// The next ones stand beside the one that is reached.
TEST_F(ScreenTest, FourStepsOfDamageAreSeenAtOnce) {
    auto& track = engine::MakeView<PveDamageRewardUI>(SceneObject::Make("track", root));
    EXPECT_TRUE(Wait([&] { return RowsIn<PveDamageRewardItem>(track.Object()).size() == 4; }));
}

}  // namespace
}  // namespace game
