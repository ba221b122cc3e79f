#include "ui/battle/effects/skill_timeline.h"

#include <gtest/gtest.h>

namespace game {
namespace {

// What a battle reads back of a timeline.
TEST(SkillTimeline, IsWrittenIntoTheTableOfSkills) {
    SkillConfigVO skills;
    FSelectedRangeEvent range;
    range.id = 2;
    range.track_id = 3;
    range.timeline_id = 1;
    range.args = {1.5f, 90};
    range.offset = {0, 0.25f, -1};
    range.Export(skills);
    range.Export(skills);
    ASSERT_EQ(skills.select_range_list.Count(), 2u);
    const FSelectRangeEventVO& row = skills.select_range_list[1];
    EXPECT_EQ(row.array_index, 1);
    EXPECT_EQ(row.range_id, 1302);
    EXPECT_EQ(row.args, (std::vector<engine::Fixed>{engine::Fixed::Of("1.5"), 90}));
    EXPECT_EQ(row.offset_y, engine::Fixed::Of("0.25"));

    FMakeBulletEvent bullet;
    bullet.eject_count = 3;
    bullet.bullet_id = "arrow";
    bullet.Export(skills);
    EXPECT_EQ(skills.make_bullet_list[0].bullet_id, "arrow");
    EXPECT_EQ(skills.make_damage_list.Count(), 0u);
}

}  // namespace
}  // namespace game
