#include "app/battles/kept_line_ups.h"

#include <gtest/gtest.h>
#include <vector>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/io/preferences.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using Commands = std::vector<std::vector<int32_t>>;

// Heroes of a climb stand where they stood the last time on this field, if they still climb.
TEST(KeptLineUps, PutHeroesOfAClimbBack) {
    engine::Preferences::Shared().DeleteAll();
    Store<UserCurrentDBVO>().session_id = 1;
    {
        TestBattle battle;
        EXPECT_EQ(battle.Do([] { return TowerLineUp(1); }), Commands());
        battle.Script(
            "1 1 4 600100 0\n"
            "2 1 4 600200 1");
        battle.Play(10);
        battle.Do([] { KeepTowerLineUp(1); });
    }
    S2C_TowerBattlePlayerInfo later = TestBattle::SamplePlayer();
    later.battle_array.Remove(600200);
    TestBattle battle({.player = later});
    battle.Play(2);
    EXPECT_EQ(battle.Do([] { return TowerLineUp(1); }), (Commands{{4, 600100, 0}}));
    EXPECT_EQ(battle.Do([] { return TowerLineUp(111); }), Commands());  // another field
}

}  // namespace
}  // namespace game
