/*
 * Checks that HoldBattle fills the player's season when it is empty, and leaves it alone when it
 * already holds a hero.
 */
#include "app/trials/watched_battle.h"

#include <gmock/gmock.h>

#include "app/battles/level_files.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using WatchedBattleTest = ScreenTest;

// Developers open screens with a battle behind them in the hall, too.
TEST_F(WatchedBattleTest, LeavesThePlayerHisSeason) {
    LevelFiles() = [](std::string_view path) { return SampleContent().Resource(path); };
    // This refers to the store's own list, so what is cleared or set here is what HoldBattle
    // finds, and what it adds shows up here.
    std::vector<int32_t>& season = Store<HeroCollection>().all_hero_list;
    season.clear();
    ASSERT_TRUE(HoldBattle("workshop"));
    EXPECT_GT(season.size(), 1u) << "nobody has signed in";
    runtime.ActiveScene().Find("battle")->Destroy();
    runtime.Frame();
    season = {600100};
    ASSERT_TRUE(HoldBattle("workshop"));
    EXPECT_THAT(season, testing::ElementsAre(600100));
}

}  // namespace
}  // namespace game
