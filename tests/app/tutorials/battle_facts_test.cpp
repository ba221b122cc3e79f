/*
 * Sets up one battle situation and asks the functions behind tutorial conditions about it. Table
 * rows pair a condition word and its values with the answer expected from BattleFact, and direct
 * calls cover the bench and the wishes. All of it happens inside battle.Do, after the heroes, the
 * gold and the clock are in place.
 */
#include "app/tutorials/battle_facts.h"

#include <gtest/gtest.h>

#include "battle/loop/time_utils.h"
#include "battle/tutorials/tutorial_reports.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

// A hero of two stars on pad 1, another one on the bench, 100 gold, and wave 3 that is 30 frames old.
TEST(BattleFacts, TellsOfTheOwnPlayer) {
    // Declared before the battle, so that the tables outlive it.
    const PrologueTables tables{};
    PrologueBattle battle;
    battle.Play(60);
    battle.Do([] {
        PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(1);
        InGameShopManager::MakeHeroGoBattle(1, {.skin_id = 600100, .star = 2, .ditai_index = 1});
        me.AddToHeroBackpack(600200);
        me.SetGold(100);
        // The wave began 30 frames ago, so a wavetime of 30 is met and one of 31 is not yet.
        const WaveClock clock = {3, TimeUtils::GetCurrentTimeIndex() - 30};
        // Values that make no sense are not treated alike: an unknown hero or comparison sign
        // counts as met, an unreadable number does not. The star may be left out, the time of a
        // wave may not.
        const struct {
            const char* word;
            StepValues values;
            bool is_met;
        } rows[] = {
            {"backpack_hero", {"600200"}, true},
            {"backpack_hero", {"600200", "600100"}, false},
            {"backpack_hero", {"somebody"}, true},
            {"hero_star", {"600100", "2"}, true},
            {"hero_star", {"600100", "3"}, false},
            {"hero_star", {"600200", "0"}, false},
            {"hero_star", {"600100"}, true},
            {"hero_put_down", {"600100", "1"}, true},
            {"hero_put_down", {"600100", "2"}, false},
            {"wavetime", {"3", "30"}, true},
            {"wavetime", {"3", "31"}, false},
            {"wavetime", {"4", "0"}, false},
            {"wavetime", {"3"}, false},
            {"wave", {"=", "3"}, true},
            {"wave", {"<", "3"}, false},
            {"wave", {"?", "3"}, true},
            {"wave", {"=", "?"}, false},
            {"resources", {"0", "<", "101"}, true},
            {"resources", {"0", ">", "100"}, false},
            {"resources", {"0", ">", "?"}, false},
            {"population_level", {"0", "0"}, true},
            {"population_level", {"5", "0"}, false},
            {"hero_hasequip", {"600100"}, false},
            {"backpack_hasequip", {}, false},
        };
        for (const auto& row : rows) {
            EXPECT_EQ(BattleFact(row.word, row.values, clock), row.is_met)
                << row.word << ' ' << testing::PrintToString(row.values);
        }
        // An unknown word gives no value rather than false, so a caller can tell the two apart.
        EXPECT_EQ(BattleFact("weather", {}, clock), std::nullopt);
        EXPECT_TRUE(HasOnBench({"1", "600200"}, false));
        EXPECT_FALSE(HasOnBench({"1", "600200"}, true));
        EXPECT_TRUE(HasOnBench({"600200"}, true));
        // Hero 600100 stands on the pad, which does not count as the bench.
        EXPECT_FALSE(HasOnBench({"600100"}, false));
        EXPECT_FALSE(WishesFor({"600100"}, false));
    });
}

}  // namespace
}  // namespace game
