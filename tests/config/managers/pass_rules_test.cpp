/*
 * Checks the rules of the battle pass: how full a level's bar is, which level a number of crowns
 * belongs to, and which rewards can be taken. The rules are static functions that work on plain
 * records, so no manager or file is needed. The last test changes one player's state step by step,
 * and each expectation builds on the changes before it.
 */
#include "config/managers/lobby/pass_rules.h"

#include <gtest/gtest.h>

#include "config/records/shared.h"

namespace game {
namespace {

TEST(PassRules, FillTheBarAsFarAsThePlayerHasCome) {
    const struct {
        int32_t crowns;
        float fill;
        bool has_marker;
    } cases[] = {{149, 0, false},    {150, 0, true}, {175, 0.25f, true}, {200, 0.5f, true},
                 {250, 0.75f, true}, {300, 1, true}, {301, 1, false}};
    for (const auto& c : cases) {
        const PassRules::BarPart bar = PassRules::Bar({150, 300}, 200, c.crowns);
        EXPECT_FLOAT_EQ(bar.fill, c.fill) << c.crowns;
        EXPECT_EQ(bar.has_marker, c.has_marker) << c.crowns;
    }
}

TEST(PassRules, FindHimOnEveryCrown) {
    // The first two parts leave a gap between 12 and 13, and the last two share 17, which belongs
    // to the earlier one. Crowns beyond the last part stay on the last level.
    const std::vector<TwoInt> parts = {{0, 12}, {13, 17}, {17, 30}};
    const struct { int32_t crowns, level; } cases[] = {{0, 0}, {12, 0}, {13, 1}, {17, 1}, {18, 2}, {99, 2}};
    for (const auto& c : cases) EXPECT_EQ(PassRules::LevelAt(parts, c.crowns), c.level) << c.crowns;
    EXPECT_EQ(PassRules::LevelAt({}, 5), 0);
}

TEST(PassRules, LetTakeWhatIsEarnedAndThere) {
    BattlePassConfigVO pass;
    for (const int32_t reached_at : {100, 200, 300}) {
        BattlePassInfo& level = pass.battlepass.Add();
        level.index = reached_at / 100 - 1;
        level.exp_level_up = reached_at;
        // Level 1 gets no free reward and is custom instead, and only level 0 has a senior item.
        // Level 2 thus offers nothing to senior players.
        if (reached_at != 200) level.resource_free.Add().count = 5;
        level.is_custom = reached_at == 200 ? 1 : 0;
        if (reached_at == 100) level.item_rewards_battlepass.Add().id = 100001;
    }
    pass.hero_id.Add().id = 600300;
    S2C_BattlePassSimpleInfo own{.exp = 250, .self_selected_hero = -1};
    // Lists what can be taken as a letter for the row and the level, two characters each, and
    // checks that Waiting counts the same. It reads own by reference and so follows the changes
    // made between the calls.
    const auto waiting = [&] {
        std::string all;
        for (const bool is_senior : {false, true}) {
            // -1 and 3 lie outside the three levels and must never show up; "-1" would also upset
            // the count of two characters per entry.
            for (int32_t level = -1; level < 4; ++level) {
                if (PassRules::CanTake(pass, own, level, is_senior))
                    all += (is_senior ? 's' : 'f') + std::to_string(level);
            }
        }
        EXPECT_EQ(PassRules::Waiting(pass, own), static_cast<int32_t>(all.size() / 2));
        return all;
    };
    EXPECT_EQ(waiting(), "f0") << "the second level has nothing for everybody";
    own.is_senior = true;
    EXPECT_EQ(waiting(), "f0s0") << "nobody has been chosen yet";
    // 0 is a valid choice, the first entry of hero_id, and -1 is none. The custom reward of level
    // 1 opens only with it.
    own.self_selected_hero = 0;
    EXPECT_EQ(waiting(), "f0s0s1");
    // Taking the senior reward of level 0 leaves the free one of the same level available, as the
    // two are recorded apart.
    PassRules::Take(own, 0, true);
    EXPECT_EQ(waiting(), "f0s1");
    // Exactly 300 is enough for the last level.
    own.exp = 300;
    EXPECT_EQ(waiting(), "f0f2s1");
}

}  // namespace
}  // namespace game
