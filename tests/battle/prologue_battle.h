/*
 * Builds prologue battles on small tables, for the tests of economy, players and buffs. Tables and
 * battle are separate: a fixture holds the tables as a member, so they are in place before a
 * test's body creates a battle and remain until after it has ended. The battle then fixes the
 * mode, and its helpers reach into the running battle through Do. Numbers expected in the tests
 * are worked out from these tables, so both have to change together.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/unit_records.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {

// Tables for the mode in which players earn and buy most: 100 gold, 500 souls, heroes for 30 gold, and
// equipment of two kinds and levels.
struct PrologueTables {
    // The place of a row can carry meaning. In hero_shop_list it is the colour from the hero
    // table: place 1 holds 600200, whose colour is 1. An item's hero_config_id names the hero it
    // belongs to, or is -1 for none.
    const TestTable<ShopConfigManager, ShopConfigVO> shop{"shop_config", R"({
        "buff_shop": [
            {"cost": 100, "cost_type": 2, "trigger_id": [1]}, {"cost": 100, "cost_type": 2, "trigger_id": [1]},
            {"cost": 100, "cost_type": 2, "trigger_id": [1]}, {"cost": 100, "cost_type": 2, "trigger_id": [1]},
            {"cost": 100, "cost_type": 2, "trigger_id": [1]}, {"cost": 100, "cost_type": 2, "trigger_id": [1]},
            {"cost": 100, "cost_type": 2, "trigger_id": [1]}],
        "soul_shop": [{"soul_up": 3, "res_up_cost": 50, "res_cost_type": 2}, {"soul_up": 5}],
        "hero_shop_list": [[], [600200], [600100], [600300]],
        "hero_shop_pool_setting": [{"colour": [9, 9, 9, 9]}],
        "gold_tower": [{"cost": 25, "gold": [10, 11], "gold_addition": 0.5}],
        "shop_refresh_time": [{}, {}, {"refresh_time": 1800}, {"refresh_time": 900}],
        "equipment_shop": [
            {"random_box_level_cost": 20, "equipment_cost": 40, "equipment_probability": [100]},
            {"random_box_level_cost": 20, "equipment_cost": 60, "equipment_probability": [0, 100]}],
        "equipment_boss_percent": [[0, 100], [50, 50]],
        "black_stroe_gacha_percent": [100],
        "equipment_config": {
            "1": {"lv": 1, "index": 1, "trigger_id": -1, "hero_config_id": -1},
            "2": {"lv": 1, "index": 2, "trigger_id": -1, "hero_config_id": -1},
            "3": {"lv": 1, "index": 3, "trigger_id": -1, "hero_config_id": -1},
            "4": {"lv": 1, "index": 4, "trigger_id": -1, "hero_config_id": -1},
            "11": {"lv": 2, "index": 1, "trigger_id": -1, "hero_config_id": -1},
            "51": {"lv": 6, "index": 5, "trigger_id": -1, "hero_config_id": 600100},
            "52": {"lv": 6, "index": 6, "trigger_id": -1, "hero_config_id": 600400}}})"};
    // A hero's colour is repeated as battle_colour in the skin and again by the place in
    // hero_shop_list, so a change has to be made in three places. Skin 600900 names a hero without
    // a row here.
    const TestTable<HeroConfigManager, HeroConfigVO> heroes{"hero_config", R"({
        "hero": {
            "600100": {"index": 1, "colour": 2, "population": 2, "gve_cost": 30, "gve_sell": 10, "equip_max": 4},
            "600200": {"index": 2, "colour": 1, "population": 3, "gve_cost": 30, "gve_sell": 10, "equip_max": 4},
            "600300": {"index": 3, "colour": 3, "population": 1, "gve_cost": 30, "gve_sell": 10, "equip_max": 4}},
        "skin_list": [
            {"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100, "battle_colour": 2,
             "skill_id": "empty"},
            {"skin_id": 600200, "hero_config_id": 600200, "hero_original_id": 600200, "battle_colour": 1,
             "skill_id": "empty"},
            {"skin_id": 600300, "hero_config_id": 600300, "hero_original_id": 600300, "battle_colour": 3,
             "skill_id": "empty"},
            {"skin_id": 600900, "hero_config_id": 600900}],
        "red_skin_task": {"600300": {"task_id": 7}},
        "unlock_task": {"7": {"task_id": 7, "task_type": 4, "target_value": 1, "desc": "SYSTEM_TIPS_1676"}}})"};
    // Place n of equipment_gacha_list holds items of lv n + 1: 11 with lv 2 is at place 1, 51 and
    // 52 with lv 6 are at place 5. A purchase adds 4 experience against the 6 that the first
    // population level asks, so two are needed.
    const TestTable<PrologueBattleConfigManager, PrologueBattleConfigVO> level{"prologue_battle_config", R"({
        "level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 100, "soul": 500, "population_limit": 10, "ready_time": 100, "same_hero_can_battle_count": 1,
            "pop_add_exp": 4, "pop_wave_add_exp": 1, "add_exp_cost_gold": 100,
            "population_shop": [
                {"exp": 6, "population_up": 5, "cost": 20, "hero_step": [0, 100, 0, 0], "add_soul_num": 1},
                {"exp": 99999999, "population_up": 9, "cost": 20, "hero_step": [0, 0, 0, 100]}],
            "challenge_enemy": [{"enemy_id": "gold", "count": 2, "interval": 20,
                                 "cd": 30, "cost": {"type": 0, "count": 20}}],
            "level_glow": [{}, {}, {}, {}, {}, {}]}},
        "do_pay": [{"do_pay_time_index": 600, "gold": 1}, {"do_pay_time_index": 1200, "gold": 10},
                   {"do_pay_time_index": 0, "gold": 100}],
        "equipment_gacha_list": [[1, 2, 3, 4], [11], [], [], [], [51, 52]]})"};
    // The usual limit of enemies.
    const TestTable<SinglePrologueLevelCampaignConfigManager, PrologueLevelCampaignConfigVO> campaign{
        "prologue_level_campaign", "{}"};
};

class PrologueBattle : public TestBattle {
  public:
    explicit PrologueBattle(Options options = {}) : TestBattle(Prologue(std::move(options))) {}

    // Static, so that it can run before the base class is built and so that tests can take the
    // options and change them afterwards, even the mode. Options given to the constructor get
    // single_prologue whatever mode they asked for.
    static Options Prologue(Options options) {
        options.mode = GameMode::single_prologue;
        options.room_player.gve_hero_list[600300].id = 600300;
        return options;
    }
    // Who is made stays where he appears.
    static BattleSpawnsConfigVO RestingEnemies() {
        BattleSpawnsConfigVO spawns = SampleSpawns();
        for (const std::string_view id : {"e1", "boss"}) {
            // Changes a copy and writes it back under the same id, so the enemy keeps its other
            // values and just the speed becomes 0.
            EnemyVO resting = spawns.enemys[id];
            resting.move_speed = 0;
            spawns.enemys.Add(id) = resting;
        }
        return spawns;
    }
    // The session has to be one of this battle's players, since the pointer is dereferenced
    // without a check.
    PlayerInGameVO& Player(int32_t session_id = 1) const {
        return *Do([&] { return PlayerInGameManager::GetPlayer(session_id); });
    }
    // Works from the next frame on.
    void GiveBuff(TriggerBuffType type, engine::Fixed value, int32_t session_id = 1) {
        // The player is source and target at once. The frame played below counts for tests that
        // measure time.
        Do([&] {
            BuffManagerV2::Instance().AddBuff(
                {.source = session_id, .target = session_id, .type = type, .BuffValue = value});
        });
        Play(1);
    }
    std::vector<int32_t> ItemsOf(const tolvi::ConcurrentList<Equipment>& items) const {
        // Keeps the order of the list and puts 0 for an empty entry, so that places still match.
        std::vector<int32_t> ids;
        for (const Equipment& item : items.GetReadOnlyArray())
            ids.push_back(item ? item->equipment_config_id : 0);
        return ids;
    }
};

namespace Shop = InGameShopManager;

}  // namespace game
