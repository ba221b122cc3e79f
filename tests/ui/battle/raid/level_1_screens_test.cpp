#include "battle/raid/raid_events.h"
#include "tests/ui/battle/raid/raid_screen_test.h"
#include "ui/battle/raid/level_1/raid_phase_three_ui.h"
#include "ui/battle/raid/level_1/raid_phase_tow_ui.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_rooms.h"

namespace game {
namespace {

struct RaidLevel1ScreensTest : RaidScreenTest {
    RaidLevel1ScreensTest() : RaidScreenTest(1, 1) {}
    template <class Screen>
    Screen& Make(int32_t phase) {
        RaidTrial::Begin(1, phase);
        Screen& screen = RaidScreenTest::Make<Screen>();
        screen.InitData();
        return screen;
    }
};

// Else the next round would begin as if the cannons were loaded.
TEST_F(RaidLevel1ScreensTest, NothingIsLeftOfAVolley) {
    auto& screen = Make<RaidPhaseTowUI>(1);
    const auto load = [&](int32_t room) {
        EVENT_DEFINE::RAID_UPDATE_CANNON_START.Raise(room);
        EVENT_DEFINE::L1_P2_UPDATE_CANNON_BOSS_HP.Raise(room, 0, 100);
        EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_COUNT.Raise(1 << room);
        EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_FAIL_TIME_INDEX.Raise(900);
        EVENT_DEFINE::L1_P2_CANNON_FINISH.Raise(room);
        runtime.Frame();
    };
    load(1);
    EXPECT_TRUE(screen.cannon_finish_tip_gob.Active());
    EXPECT_TRUE(screen.cannon_icon_items[1]->active_gob.Active());
    EXPECT_FALSE(screen.three_team_icon->items[1].Active());
    EVENT_DEFINE::RAID_CANNON_RESET_CANNON.Raise();
    runtime.Frame();
    EXPECT_FALSE(screen.cannon_finish_tip_gob.Active());
    EXPECT_FALSE(screen.cannon_icon_items[1]->active_gob.Active());
    EXPECT_TRUE(screen.three_team_icon->items[1].Active());
    EVENT_DEFINE::RAID_UPDATE_CANNON_START.Raise(1);
    runtime.Frame();
    EXPECT_TRUE(screen.cannon_finish_tip_gob.Active()) << "another room has begun";
    EVENT_DEFINE::RAID_CANNON_RESET_CANNON.Raise();
    runtime.Frame();
    EXPECT_FALSE(screen.cannon_finish_tip_gob.Active());
    load(17);  // no such room
    EXPECT_FALSE(screen.cannon_icon_items[1]->active_gob.Active());
}

// Who comes late hears some of it twice, or nothing of what was before.
TEST_F(RaidLevel1ScreensTest, TheDragonLeavesOnceForHisClones) {
    auto& screen = Make<RaidPhaseThreeUI>(2);
    int left = 0;
    Hear(EVENT_DEFINE::RAID_DRAGON_CHAGNE_STATE,
         Callback<void(const DragonState&)>(
             [&](const DragonState& state) { left += state == DragonState::LEAVE ? 1 : 0; }));
    EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX.Raise(1);
    EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE.Raise();
    for (const int32_t room : {1, 1, 0, 0}) EVENT_DEFINE::RAID_PHASE_THREE_2_INDEX_CHANGE.Raise(room);
    EXPECT_EQ(left, 1);

    EVENT_DEFINE::L1_P3_UPDATE_ELITE_ENEMY_HP.Raise(7, 40, 100, 2);
    EVENT_DEFINE::L1_P3_UPDATE_ELITE_ENEMY_HP.Raise(8, 40, 100, 9);  // no such seat
    EXPECT_TRUE(screen.elite_enemy_hp_items[2].Active());
    EVENT_DEFINE::L1_P3_UPDATE_ELITE_ENEMY_HP.Raise(7, 0, 100, 2);
    EXPECT_EQ(screen.elite_enemy_hp_items[2]->hp_text->Value(), "0/100");

    screen.Object().DestroyNow();
    Make<RaidPhaseThreeUI>(2);
    EVENT_DEFINE::RAID_PHASE_THREE_MAKE_BOSS.Raise(0);
    EVENT_DEFINE::RAID_PHASE_THREE_2_INDEX_CHANGE.Raise(0);
    EXPECT_EQ(left, 2) << "for who came back while it was there";
}

TEST_F(RaidLevel1ScreensTest, ADragonThatHasFallenDoesntComeToTheNextRoom) {
    const auto& screen = Make<RaidPhaseThreeUI>(2);
    const int32_t own = RaidRooms::Own(), other = 1 - own;
    EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX.Raise(2);
    EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE.Raise();
    EVENT_DEFINE::RAID_PHASE_THREE_3_CREATE_BOSS.Raise(100);
    EVENT_DEFINE::RAID_PHASE_THREE_3_INDEX_CHANGE.Raise(own);
    EVENT_DEFINE::RAID_PHASE_THREE_DRAGON_ENTRY.Raise(1);
    for (size_t dragon : {0, 1}) RaidDragons::Instance()[dragon].Step(10);  // until it is gone
    EVENT_DEFINE::L1_P3_UPDATE_DRAGON_BOSS_HP.Raise(0, 100);
    EVENT_DEFINE::RAID_PHASE_THREE_UPDATE_BOSS_2_HP.Raise(60, 100);
    EXPECT_EQ(screen.bossHpUI->state_text->Value(), "已倒下");
    EVENT_DEFINE::RAID_PHASE_THREE_3_INDEX_CHANGE.Raise(other);
    EXPECT_EQ(screen.bossHpUI->state_text->Value(), "已倒下");
    EXPECT_EQ(screen.boss2HpUI->state_text->Value(), "在我方");
    EXPECT_FALSE(RaidDragons::Instance()[0].IsShown());
    EXPECT_TRUE(RaidDragons::Instance()[1].IsShown());
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(RaidDragons::Instance()[1].Now().glow, 0) << "it can be hurt";
        RaidDragons::Instance()[1].SetState(DragonState::ENTRY);  // who comes late is told twice
    }
}

}  // namespace
}  // namespace game
