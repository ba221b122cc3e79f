/*
 * Feeds small hand-made tables to the managers for enemies, robots, perks and the shop, and checks
 * what their lookups answer. In each test a table struct is filled, turned into a file with FileOf
 * and handed to Read; the getters are asked only after Read has succeeded. The numbers are picked
 * so that a wrong row shows up as a wrong value, mostly at the edges: below the first row, past
 * the last one, or at a key that no row has.
 */
#include <gtest/gtest.h>

#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/battles/robot_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

// The "near" row leaves attack_mode at its default while "far" sets it to 1, and only the first
// counts as near. Of the two resist_enemy values just 1 means yes; 2 must come out as false, so a
// plain test for non-zero would break this.
TEST(EnemyConfigManager, PreparesSummonedSoldiers) {
    EnemyConfigVO table;
    table.summon_info.Add("near").resist_enemy = 1;
    SummonActorVO& far = table.summon_info.Add("far");
    far.attack_mode = 1;
    far.resist_enemy = 2;
    table.level_diff_reduce_damage = {0, 5, 10, 20};
    EnemyConfigManager enemies;
    ASSERT_TRUE(enemies.Read(FileOf(table)));
    EXPECT_TRUE(enemies.GetECSSummonSoliderConfig("near")->is_near_attack_mode);
    EXPECT_TRUE(enemies.GetECSSummonSoliderConfig("near")->is_resist_enemy);
    EXPECT_FALSE(enemies.GetECSSummonSoliderConfig("far")->is_near_attack_mode);
    EXPECT_FALSE(enemies.GetECSSummonSoliderConfig("far")->is_resist_enemy);
    // The difference is an index into level_diff_reduce_damage, held within the list at both ends:
    // 2 gives 10, -3 falls back to the first entry 0, and 9 to the last entry 20. Writing out
    // std::pair for the first element fixes the type for the bare braces that follow.
    for (const auto& [difference, percent] : {std::pair{-3, 0}, {0, 0}, {2, 10}, {9, 20}}) {
        EXPECT_EQ(enemies.GetLevelDiffReduceDamage(difference), percent) << difference;
    }
}

TEST(RobotConfigManager, TakesTheScoreOfTheLastRowThatFits) {
    RobotConfigVO table;
    // Puts the same three numbers into both tables, so that the two score lookups can be compared
    // on equal rows although they match differently: one takes a row whose population is reached,
    // the other wants the exact number.
    const auto add = [&](int32_t level, int32_t population, int32_t score) {
        PopLevelUpWishPop& wish = table.pop_levelup_wishpop.Add();
        wish.pop_level = level;
        wish.residue_pop = population;
        wish.residue_pop_score = score;
        BuyCardPop& card = table.buycard_pop.Add();
        card.pop_level = level;
        card.residue_pop = population;
        card.card_score = score;
    };
    add(3, 0, 10);
    add(3, 4, 20);
    add(3, 8, 30);
    // The rows of level 5 run downwards on purpose. A population of 9 reaches both 8 and 4, and
    // the later row with score 2 has to win; picking the highest requirement, or leaving at the
    // first hit, would give 1.
    add(5, 8, 1);
    add(5, 4, 2);
    // Each row holds its own position, so the lists returned below tell directly which four
    // neighbouring rows were taken: 4 to 7 for site 1, and 12 to 15 for site 6.
    for (int32_t row = 0; row < 16; ++row) table.put_position.push_back({row});
    RobotConfigManager robots;
    ASSERT_TRUE(robots.Read(FileOf(table)));

    EXPECT_EQ(robots.GetPopLevelUpWishPopScore(3, 0), 10);
    EXPECT_EQ(robots.GetPopLevelUpWishPopScore(3, 5), 20);
    EXPECT_EQ(robots.GetPopLevelUpWishPopScore(3, 8), 30);
    // Level 4 has no rows. The score is then 0 and is not borrowed from level 3, whose last row
    // would fit a population of 8.
    EXPECT_EQ(robots.GetPopLevelUpWishPopScore(4, 8), 0);
    EXPECT_EQ(robots.GetPopLevelUpWishPopScore(5, 9), 2);  // though the row before needs more
    EXPECT_EQ(robots.GetBuyCardPopScore(3, 0, 4), 20);
    EXPECT_EQ(robots.GetBuyCardPopScore(3, 0, 5), 0);  // exactly so many
    // Taking the 1 off the 5 would leave 4 and hit the row with score 20; the expected 0 rules
    // that reading out.
    EXPECT_EQ(robots.GetBuyCardPopScore(3, 1, 5), 0);
    EXPECT_EQ(robots.GetDitaiIndexBySite(1, 1), (std::vector<std::vector<int32_t>>{{4}, {5}, {6}, {7}}));
    EXPECT_EQ(robots.GetDitaiIndexBySite(6, 1), (std::vector<std::vector<int32_t>>{{12}, {13}, {14}, {15}}));
}

TEST(HykesConfigManager, OffersPerksAfterSomeWaves) {
    HykesConfigVO table;
    // The level is used as the position in this list without an offset: level 1 finds the second
    // entry, and level 2 lies past the end and gives an empty list.
    table.gve_hykes_gacha_list = {{}, {1, 2}};
    // The row itself stays at its defaults, since the presence of the key alone decides the
    // answer.
    table.gve_hykes_wave_dict.Add("12_3");
    HykesConfigManager perks;
    ASSERT_TRUE(perks.Read(FileOf(table)));
    EXPECT_EQ(perks.GetGveHykesIDsByLevel(1), (std::vector{1, 2}));
    EXPECT_TRUE(perks.GetGveHykesIDsByLevel(2).empty());
    EXPECT_TRUE(perks.IsGveCreateHykes("12_3"));
    EXPECT_FALSE(perks.IsGveCreateHykes("12_4"));
}

// Builds four pieces of equipment whose order matters: index 1 is interrupted by 150, which has
// index 2 and is the one row tied to a hero. The ids are not ascending, so results in table order
// differ from sorted ones.
ShopConfigVO Equipment() {
    ShopConfigVO table;
    struct Row {
        int32_t id;
        int32_t index;
        int32_t level;
        int32_t hero;
    };
    for (const Row& row : {Row{160, 1, 2, -1}, {150, 2, 1, 1201}, {101, 1, 1, -1}, {170, 1, 7, -1}}) {
        EquipmentConfigVO& equipment = table.equipment_config.Add(row.id);
        equipment.id = row.id;
        equipment.index = row.index;
        equipment.lv = row.level;
        equipment.hero_config_id = row.hero;
        equipment.bookshow = 1;
    }
    return table;
}

TEST(ShopConfigManager, FindsEquipment) {
    ShopConfigVO table = Equipment();
    EquipmentFormulaVO& formula = table.equipment_formula.Add(9);
    formula.id = 9;
    formula.index = 2;
    // 12 is named twice, yet the formula may be listed only once for it. The formula's own index
    // is 2, the index of equipment 150, which is why IsSmeltEquip holds for 150 and not for 101.
    formula.equipment_index = {12, 13, 12};
    ShopConfigManager shop;
    ASSERT_TRUE(shop.Read(FileOf(table)));
    EXPECT_EQ(shop.TryGetEquipmentVOByIndex(1, 7)->id, 170);
    EXPECT_EQ(shop.GetExclusiveEquipmentByHeroID(1201), 150);
    // -1 is what the rows without a hero carry. Asking for it must not return one of them, so the
    // answer is 0.
    EXPECT_EQ(shop.GetExclusiveEquipmentByHeroID(-1), 0);
    EXPECT_EQ(shop.GetSmeltFormula(12), std::vector{9});
    EXPECT_TRUE(shop.GetSmeltFormula(14).empty());
    EXPECT_TRUE(shop.IsSmeltEquip(150));
    EXPECT_FALSE(shop.IsSmeltEquip(101));

    // 101 is of the same index, but 150 comes between.
    const RowGroups<int32_t, EquipmentConfigVO>& book = shop.GetMyEquipmentDict();
    // The expected groups fit a rule that looks at the row just before: 101 follows 150 and is
    // left out of index 1, while 170 follows 101, which has index 1, and is in. Reordering the
    // rows in Equipment() changes these lists.
    EXPECT_EQ(*book.Find(1), (std::vector{shop.TryGetEquipmentVOByID(160), shop.TryGetEquipmentVOByID(170)}));
    EXPECT_EQ(*book.Find(2), std::vector{shop.TryGetEquipmentVOByID(150)});

    const engine::LogCapture log;
    // The copy sits under a new key but keeps id 170, index 1 and level 7, so it clashes with the
    // row it came from and Read has to refuse the table.
    table.equipment_config.Add(171) = *shop.TryGetEquipmentVOByID(170);
    EXPECT_FALSE(shop.Read(FileOf(table)));
}

TEST(ShopConfigManager, FindsRowsOfTheBattleShops) {
    ShopConfigVO table;
    // Gives each shop three rows with values that grow with the step, so that the value read back
    // names the row. Formula slots get qualities 2, 4 and 6 with 1, 2 and 3 slots.
    for (const int32_t step : {1, 2, 3}) {
        table.hero_shop.Add().wood_cost = step;
        table.soul_shop.Add();
        table.lucky.Add().rank_point = step * 100;
        FormulaSlotVO& slot = table.formula_slot.Add();
        slot.hero_quality = step * 2;
        slot.slot_num = step;
    }
    ShopConfigManager shop;
    ASSERT_TRUE(shop.Read(FileOf(table)));
    // Past the end the two shops differ: the hero shop falls back to its last row, whereas the
    // soul shop returns null for 3 as well as for -1. Soul levels count from 0, which makes 2 the
    // highest of three.
    EXPECT_EQ(shop.GetHeroShop(8)->wood_cost, 3);
    EXPECT_EQ(shop.GetSoulShopDataByLevel(-1), nullptr);
    EXPECT_EQ(shop.GetSoulShopDataByLevel(3), nullptr);
    EXPECT_TRUE(shop.SoulIsHighestLevel(2));
    EXPECT_FALSE(shop.SoulIsHighestLevel(1));
    // The row with the largest rank_point not above the points is taken, so 299 still gets 200.
    // Points below the first row get that first row instead of nothing: 50 gives 100.
    for (const auto& [points, row] : {std::pair{50, 100}, {100, 100}, {299, 200}, {300, 300}, {999, 300}}) {
        EXPECT_EQ(shop.GetLuckyVO(points)->rank_point, row) << points;
    }
    // Unlike the lucky rows, a quality below the first row gets nothing: 1 gives 0 slots. In
    // between the lower row counts, so 5 gets the 2 slots of quality 4.
    for (const auto& [quality, slots] : {std::pair{1, 0}, {2, 1}, {5, 2}, {9, 3}}) {
        EXPECT_EQ(shop.GetFormulaSlotNum(quality), slots) << quality;
    }
}

}  // namespace
}  // namespace game
