/*
 * Tests skills, gifts by wave, the using up of items and what players know of each other. State is
 * set directly on the player or in the room options and then asked for inside Do; no test plays a
 * frame itself. Where a test brings its own hero or shop table, that one holds instead of the
 * fixture's.
 */
#include <gmock/gmock.h>
#include <set>

#include "battle/players/room_player_of.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class Players : public ::testing::Test {
  protected:
    const PrologueTables tables{};
};

TEST_F(Players, PayMoreWithEachUse) {
    // For skill 9 the indexes of the entries are the bounds of the gold, 10 and 11, and their
    // numbers are what each use adds. For skill 10 an index is the last wave of its entry and the
    // numbers are weights for the grades.
    const TestTable<HeroConfigManager, HeroConfigVO> heroes("hero_config", R"({"player_skill": {
        "9": {"type": 9, "lv_info": [{"lvup": [{"cd": 600, "number": 3,
            "gve_info": [{"index": 10, "number": [5]}, {"index": 11, "number": [5]}]}]}]},
        "10": {"type": 10, "lv_info": [{"lvup": [{
            "gve_info": [{"index": 10, "number": [0, 100]}, {"index": 20, "number": [0, 0, 100]}, {"index": 30}]}]}]}}})");
    PrologueBattle::Options options;
    options.room_player.skill_info = {.id = 9};
    {
        PrologueBattle battle(options);
        PlayerInGameVO& player = battle.Player();
        EXPECT_EQ(player.gold_min, 10);
        EXPECT_EQ(player.gold_max, 11);
        EXPECT_EQ(player.soul_max, 0);
        EXPECT_EQ(player.GetSkillCount(), 3);
        battle.Do([&] {
            // The first use pays 10 + 5 and the second 10 + 2 * 5, so gold goes from 100 to 115
            // and 135.
            player.UseSkillZI_YUAN_HUO_QU();
            EXPECT_EQ(player.gold(), 115);
            player.UseSkillZI_YUAN_HUO_QU();
            EXPECT_EQ(player.gold(), 135);
            // A quarter off the cooldown of 600 leaves 450.
            player.player_skill.SetNextCanUseTime(engine::Fixed::Of("0.25"));
            EXPECT_EQ(player.player_skill.next_can_use_time_index, 450);
        });
    }
    options.room_player.skill_info = {.id = 10};
    PrologueBattle battle(options);
    const PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        std::vector<int32_t> grades;
        // Waves 1 and 10 fall under the first entry and 11 under the second. Wave 30 is in the
        // third, which has no numbers and gives 0; 31 is past the last and gives -1.
        for (const int32_t wave : {1, 10, 11, 30, 31}) grades.push_back(player.UseSkillXUN_BAO(wave));
        EXPECT_THAT(grades, ElementsAre(1, 1, 2, 0, -1));
    });
}

TEST_F(Players, VipCardsGiveSomethingInTheirWave) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        // Keys are waves; values are the level of an item or the colour of a hero. Colour 2 is
        // that of 600100, who owns item 51, while the owner of 52 has no row in the hero table.
        player.vip_add_equip_by_wave = {{2, 1}, {3, 1}};
        player.vip_add_exclusive_equip_by_wave = {{2, 2}};
        player.vip_add_hero_by_wave = {{2, 2}, {3, 7}};
        player.UpdateWave(2);
        player.UpdateWave(2);
        // One of level 1 and, of the orange heroes, one with an item of its own.
        EXPECT_THAT(battle.ItemsOf(player.equipment_backpack), ElementsAre(11, 51));
        EXPECT_THAT(player.vip_add_heros.GetReadOnlyArray(), ElementsAre(600100));
        while (!player.EquipmentIsFull()) player.equipment_backpack.Add(player.equipment_backpack[0]);
        // With the backpack full the item cannot be given, and no hero has colour 7, so both
        // entries stay in their maps.
        player.UpdateWave(3);
        EXPECT_EQ(player.equipment_backpack.Count(), PlayerInGameVO::most_equipment);
        EXPECT_THAT(player.vip_add_equip_by_wave, ElementsAre(std::pair(3, 1)));  // it waits
        EXPECT_THAT(player.vip_add_hero_by_wave, ElementsAre(std::pair(3, 7)));
    });
}

// How items can be used up: three of a kind, or as a formula asks.
TEST_F(Players, ItemsAreMergedAndSmelted) {
    const TestTable<ShopConfigManager, ShopConfigVO> shop("shop_config", R"({
        "equipment_config": {"1": {"index": 1}},
        "equipment_formula": {"4": {"equipment_index": [1, 2, 3]}},
        "formula_level_up": [{"need_equip_lv": [1, 2, 3, 4, 5]}, {"need_equip_lv": [3]}]})");
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    const auto add = [&](int32_t smid, int32_t config_id, int32_t kind, int32_t item_level) {
        player.equipment_backpack.Add(
            engine::MakeShared<const PlayerInBattleEquipmentVO>(PlayerInBattleEquipmentVO{
                .smid = smid, .equipment_config_id = config_id, .equip_index = kind, .level = item_level}));
    };
    battle.Do([&] {
        add(1, 20, 2, 3);
        add(2, 30, 3, 5);
        // The formula wants kinds 1, 2 and 3. With level 4 for kind 1 and the backpack's 3 and 5
        // for the others, the lowest, 3, decides.
        EXPECT_EQ(player.GetSmeltFormulaLevel(1, 4, 4), 3);
        EXPECT_EQ(player.GetSmeltEquipLevel(4, 3, 1), 5);
        // 999 stands for a kind that the backpack does not hold.
        EXPECT_EQ(player.GetSmeltEquipLevel(4, 1, 1), 999);
        player.equip_formula_dict.TrySet(4, 1);  // takes less
        EXPECT_EQ(player.GetSmeltFormulaLevel(1, 4, 4), -1);

        std::vector<int32_t> ids = {1, 2, 99};
        EXPECT_FALSE(player.IsSameEquip(ids));
        // Ids without an item do not spoil the match, but there must be three ids.
        EXPECT_TRUE(player.IsSameEquip({1, 98, 99}));
        EXPECT_FALSE(player.IsSameEquip({1, 98}));
        for (int32_t i = 0; i < 7; ++i) add(10 + i, 40, 1, 2);
        for (int32_t i = 0; i < 3; ++i) add(20 + i, 50, 1, 7);
        for (int32_t id = 10; id < 30; ++id) ids.push_back(id);
        // Seven items of level 2 make two threes, so 6 are counted and one is left over; the three
        // of level 7 add nothing.
        EXPECT_EQ(player.CanAutoSynthesisAllEquipment(ids), 6);
    });
}

// What the battle screens ask for.
TEST_F(Players, PlayersKnowOfEachOther) {
    PrologueBattle::Options options{.players = 2};
    options.room_player.lineup_hero_info_map[600200].position = 5;
    PrologueBattle battle(options);
    battle.Do([&] {
        PlayerInGameManager& players = *PlayerInGameManager::Instance();
        battle.Player(1).AddNeedHero(600200);
        EXPECT_TRUE(players.IsOtherNeedHero(2, 600200));
        EXPECT_FALSE(players.IsOtherNeedHero(1, 600200));
        battle.Player(1).soul_buff.Add({.soul_buff_index = 3, .soul_buff_level = 2});
        EXPECT_EQ(players.GetSoulBuffLevel(1, 3), 2);
        EXPECT_EQ(players.GetSoulBuffLevel(2, 3), 0);
        players.AddShareHero(600300, 1);
        // A shared hero has an id of its own, by which it is found until someone receives it;
        // after that the look-up gives -1.
        const int32_t shared = players.share_hero_list[0].share_herosmid;
        EXPECT_EQ(players.GetShareHeroSkinId(shared), 600300);
        EXPECT_TRUE(players.ReceiveShareHero(shared));
        EXPECT_EQ(players.GetShareHeroSkinId(shared), -1);
        EXPECT_EQ(battle.Player(1).GetTargetDitaiIndex(600200), 5);
        EXPECT_EQ(battle.Player(1).GetTargetDitaiIndex(600100), -1);
    });
}

TEST_F(Players, TeamsForDuelsSayWhoFightsButNotWhere) {
    S2C_PVPReadyFinishPlayerState duellist;
    duellist.recommond_arrays.recommond_battle_arrays = {{.hero_ids = {600100, 600200}}};
    const S2C_RoomPlayerState player = RoomPlayerOf(duellist);
    // Without this count an empty map would pass the loop below unchecked.
    ASSERT_EQ(player.lineup_hero_info_map.Count(), 2);
    for (const auto& [hero, place] : player.lineup_hero_info_map) EXPECT_EQ(place.position, -1) << hero;
}

}  // namespace
}  // namespace game
