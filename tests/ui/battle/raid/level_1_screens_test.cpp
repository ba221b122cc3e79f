#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "ui/battle/raid/level_1/raid_phase_three_ui.h"
#include "ui/battle/raid/level_1/raid_phase_tow_ui.h"
#include "ui/battle/raid/raid_trial.h"

namespace game {
namespace {

using namespace EVENT_DEFINE;

class RaidLevel1ScreensTest : public ScreenTest {
  protected:
    ~RaidLevel1ScreensTest() override {
        BattleUserDBManager::Instance().userDB = {};
        BattleUserDBManager::Instance().current_session_id = 0;
    }
    template <class Screen>
    Screen& Make(int32_t phase) {
        BattleUserDBManager::Instance().current_session_id = 812;
        RaidTrial::Begin(1, phase);
        auto& screen = engine::MakeView<Screen>(SceneObject::Make("screen", root));
        screen.InitData();
        return screen;
    }
};

// Else the next round would begin as if the cannons were loaded.
TEST_F(RaidLevel1ScreensTest, NothingIsLeftOfAVolley) {
    auto& screen = Make<RaidPhaseTowUI>(1);
    const auto load = [&](int32_t room) {
        RAID_UPDATE_CANNON_START.Raise(room);
        L1_P2_UPDATE_CANNON_BOSS_HP.Raise(room, 0, 100);
        RAID_UPDATE_CURRENT_CANNON_READY_COUNT.Raise(1 << room);
        RAID_UPDATE_CURRENT_CANNON_READY_FAIL_TIME_INDEX.Raise(900);
        L1_P2_CANNON_FINISH.Raise(room);
        runtime.Frame();
    };
    load(1);
    EXPECT_TRUE(screen.cannon_finish_tip_gob.Active());
    EXPECT_TRUE(screen.connon_tip_gob.Active()) << "the own room hasn't begun";
    EXPECT_TRUE(screen.cannon_icon_items[1]->active_gob.Active());
    RAID_CANNON_RESET_CANNON.Raise();
    runtime.Frame();
    EXPECT_FALSE(screen.cannon_finish_tip_gob.Active());
    EXPECT_FALSE(screen.connon_tip_gob.Active());
    EXPECT_FALSE(screen.cannon_icon_items[1]->active_gob.Active());
    load(17);  // no such room
    EXPECT_FALSE(screen.cannon_icon_items[1]->active_gob.Active());
}

// Who comes late hears some of it twice.
TEST_F(RaidLevel1ScreensTest, TheDragonLeavesOnceForHisClones) {
    auto& screen = Make<RaidPhaseThreeUI>(2);
    int left = 0;
    Hear(RAID_DRAGON_CHAGNE_STATE, Callback<void(const DragonState&)>([&](const DragonState& state) {
             left += state == DragonState::LEAVE ? 1 : 0;
         }));
    RAID_UPDATE_PHASE_3_INDEX.Raise(1);
    RAID_PHASE_THREE_STEP_CHANGE.Raise();
    for (const int32_t room : {1, 1, 0, 0}) RAID_PHASE_THREE_2_INDEX_CHANGE.Raise(room);
    EXPECT_EQ(left, 1);

    L1_P3_UPDATE_ELITE_ENEMY_HP.Raise(7, 40, 100, 2);
    L1_P3_UPDATE_ELITE_ENEMY_HP.Raise(8, 40, 100, 9);  // no such seat
    EXPECT_TRUE(screen.elite_enemy_hp_items[2].Active());
    L1_P3_UPDATE_ELITE_ENEMY_HP.Raise(7, 0, 100, 2);
    EXPECT_FALSE(screen.elite_enemy_hp_items[2].Active());
}

}  // namespace
}  // namespace game
