/*
 * Builds the JSON text of the config tables that random battles are fought with, and holds one
 * TestTable for each config manager. A test creates a RandomTables before its first battle and
 * keeps it to the end without calling anything on it. Static helpers join raw JSON fragments, so
 * what is inserted must bring its own commas and brackets. The tables refer to each other by ids
 * and names (heroes, skills, bullets, equipment, the triggers 501 and 502), so a value that
 * changes in one has to change in the others too.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/skill_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "tests/battle/test_tables.h"

namespace game {

// Tables in which little is too dear and much happens: four heroes who strike, shoot, storm and call helpers,
// shops for all that can be bought, equipment with triggers, perks and challenges.
class RandomTables {
  public:
    // A raid takes its heroes from this list, while the rows of the tables come from hero_rows.
    // Nothing compares the two, so an id added here needs a row there as well.
    static constexpr int32_t heroes[] = {600100, 600200, 600300, 600400};
    // -1: none. Others are called by what they do (PlayerSkillVO::SKILL_TYPE).
    static constexpr int32_t player_skills[] = {-1, 4, 7, 9, 10, 11, 12, 14};

  private:
    // One row feeds several tables: the skill goes into the skin list, the bullet and the trigger
    // into the growth table. The trigger is text and not a number so that it can be left out:
    // "501" becomes [501], and "" becomes [].
    struct Hero {
        int32_t id, colour, attack_type, range;
        std::string_view skill, bullet, born_trigger;
    };
    // Each colour from 0 to 3 occurs once, and hero_shop_list in shop_ has the heroes in that
    // order: 600400 with colour 0 first, 600300 with 3 last. "strike", "storm" and "call" have to
    // be keys of the skill map in Heroes() and also of the one in skills_; "arrow" and "bouncer"
    // have to be keys of the bullet map.
    static constexpr Hero hero_rows[] = {{600100, 2, 0, 3, "strike", "empty", "501"},
                                         {600200, 1, 1, 4, "empty", "arrow", "502"},
                                         {600300, 3, 0, 5, "storm", "bouncer", "501"},  // has to be earned
                                         {600400, 0, 1, 6, "call", "bouncer", ""}};

    // Yields only the members of a JSON object; Heroes() puts the braces around them. The same
    // number serves as key, id and type of a skill.
    static std::string PlayerSkills() {
        std::string rows;
        for (const int32_t id : player_skills) {
            // The entry for no skill gets no row. As it comes first in the list, the comma below
            // has to depend on whether rows is still empty, not on the position in the list.
            if (id == -1) continue;
            // The number is 1 for even ids and 2 for odd ones: 4 gives 1 + 0, 7 gives 1 + 1.
            // lv_info begins with an empty entry, so the real values are at index 1.
            rows += engine::Concat(
                rows.empty() ? "" : ",", '"', id, R"(": {"id": )", id, R"(, "type": )", id,
                R"(, "lv_info": [{}, {"lvup": [{"cd": 50, "number": )", 1 + id % 2,
                R"(, "gve_info": [{"index": 50, "number": [40, 60]}, {"index": 99, "number": [30, 70]}],
                "pvp_info": [{"index": 50, "number": [60, 40]}, {"index": 99, "number": [70, 30]}]}]}]})");
        }
        return rows;
    }
    static std::string Heroes() {
        std::string heroes, skins;
        for (const Hero& hero : hero_rows) {
            // This compares addresses, so the loop has to bind by reference. A copy would never
            // lie at hero_rows, the first row would get a comma too, and the JSON would be
            // invalid.
            const std::string_view comma = &hero == hero_rows ? "" : ",";
            // The index is the hundreds digit of the id: 600300 / 100 is 6003, and 6003 % 10 is 3.
            // An id like 601100 would get index 1 again, the same as 600100. The one range of a
            // row counts for attack and skill alike.
            heroes += engine::Concat(
                comma, '"', hero.id, R"(": {"mp_type": 2, "population": 1, "gve_cost": 8, "gve_sell": 4,
                "equip_default": 2, "equip_max": 4, "alchemy_equip_default": 1, "damage_frame": 10, "attack_duration": 20, "is_spell": 1,
                "summon_limit": 4, "fetters_id": ["pair"], "index": )",
                hero.id / 100 % 10, R"(, "colour": )", hero.colour, R"(, "attack_type": )", hero.attack_type,
                R"(, "attack_range": )", hero.range, R"(, "skill_range": )", hero.range, "}");
            // Each hero has a single skin, with the hero's own id as skin id, config id and
            // original id. The skill is named here and not in the hero's row above.
            skins +=
                engine::Concat(comma, R"({"skin_id": )", hero.id, R"(, "hero_config_id": )", hero.id,
                               R"(, "hero_original_id": )", hero.id, R"(, "battle_colour": )", hero.colour,
                               R"(, "passive_skill_id": "empty", "skill_id": ")", hero.skill, "\"}");
        }
        // red_skin_task leads from 600300 to task 7, which unlock_task holds with a target of 12,
        // so the 7 has to be the same in both. All heroes carry the fetter "pair", but
        // hero_compose names only 600100 and 600200.
        return engine::Concat(R"({"hero": {)", heroes, R"(}, "player_skill": {)", PlayerSkills(),
                              R"(}, "skin_list": [)", skins, R"(],
            "fetters": {"pair": {"index": 0, "hero_compose": [600100, 600200]}},
            "skill": {"strike": {"mp": 50}, "storm": {"mp": 40}, "call": {"mp": 30}},
            "bullet": {"arrow": {"speed": 10, "bullet_fx": ["empty", "empty"]},
                       "bouncer": {"speed": 6, "ejection_count": 3, "bullet_fx": ["empty", "empty"]}},
            "red_skin_task": {"600300": {"task_id": 7}},
            "unlock_task": {"7": {"task_id": 7, "task_type": 1, "target_value": 12}}})");
    }
    // All heroes share the same numbers here; only the bullet and the born trigger differ. The
    // lists from base_damage to skill_critical_hit have five entries each, so one that is made
    // longer should take the others along.
    static std::string Growth() {
        std::string rows;
        for (const Hero& hero : hero_rows) {
            rows += engine::Concat(&hero == hero_rows ? "" : ",", '"', hero.id, R"(": {
                "base_damage": [30, 50, 80, 120, 180], "strength": [6, 8, 10, 12, 14], "agility": [8, 9, 10, 11, 12],
                "intelligence": [5, 7, 9, 11, 13], "mp": [100, 100, 100, 100, 100],
                "attack_speed": [1, 1, 0.9, 0.9, 0.8], "critical_hit_rate": [0.1, 0.2, 0.3, 0.4, 0.5],
                "skill_critical_hit_rate": [0.2, 0.2, 0.3, 0.3, 0.4], "critical_hit_damage": [1.5, 1.5, 2, 2, 2],
                "skill_critical_hit": [1.5, 1.5, 1.5, 2, 2], "level_property": [{}, {"base_damage": 0.5}],
                "property": [{"cd": 80, "fetters_trigger_id": [502], "bullet_id": ")",
                                   hero.bullet, R"(", "born_trigger_id": [)", hero.born_trigger, "]}]}");
        }
        return engine::Concat(R"({"hero_level_property": {)", rows, R"(},
            "hero_soul_buff_pool": [{"id": 1, "trigger_type": [1]}, {"id": 2, "trigger_type": [7, 8]}]})");
    }
    // Level 1 of a mode, with what the mode has beside the common part.
    static std::string Level(std::string_view more, std::string_view other_tables = "") {
        std::string glow = "{}";  // by type of enemy
        // The position in the list is the type, so the "{}" above fills index 0 and the loop adds
        // 1 to 22, which makes 23 entries. Only index 5 has a value.
        for (int32_t type = 1; type <= 22; ++type) glow += type == 5 ? R"(, {"one": 20})" : ", {}";
        // "more" lands inside level 1, and other_tables beside level_info, so each has to be empty
        // or begin with a comma. Of the two braces after "more", the first closes the level and
        // the second closes level_info.
        return engine::Concat(R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1", "ready_time": 60,
            "level_glow": [)",
                              glow, "]", more, "}}", other_tables, "}");
    }

    // Perks with the waves that two sides fight, and those of all rooms of raids.
    static std::string Perks() {
        // The outermost brace stays open until the return, and everything appended in between
        // therefore begins with a comma.
        std::string table = R"({
        "hykes_config": {"1": {"id": 1, "level": 1, "trigger_id": [501]}, "2": {"id": 2, "level": 1, "trigger_id": [502]},
                         "3": {"id": 3, "level": 1, "trigger_id": [501]}, "4": {"id": 4, "level": 1, "trigger_id": [502]}})";
        // Keys are level and wave, here "1_1" to "1_3". Each percent list has one entry of 100,
        // just as each gacha list below has one group of perks; a second group would call for a
        // second percentage.
        for (const std::string_view mode : {"gve", "endless", "bsyz", "jskp", "mgve", "tutorial"}) {
            table += engine::Concat(", \"", mode, "_hykes_wave_dict\": {");
            for (const int32_t wave : {1, 2, 3})
                table += engine::Concat(wave == 1 ? "" : ",", "\"1_", wave, R"(": {"percent": [100]})");
            table += "}";
        }
        // Duels begin with their last wave, which is the third to fifth.
        for (const std::string_view mode : {"pvp", "fair_pvp", "angle_and_demon"}) {
            // The key is the wave alone, "1" to "5", and the table's name ends in _wave instead of
            // _wave_dict.
            table += engine::Concat(", \"", mode, "_hykes_wave\": {");
            for (const int32_t wave : {1, 2, 3, 4, 5})
                table += engine::Concat(wave == 1 ? "" : ",", '"', wave, R"(": {"percent": [100]})");
            table += "}";
        }
        // Raids get their perks here like the other modes, but their waves further down, because
        // their keys have more parts.
        for (const std::string_view mode :
             {"gve", "endless", "bsyz", "jskp", "mgve", "tutorial", "pvp", "fair_pvp", "raid"})
            table += engine::Concat(", \"", mode, R"(_hykes_gacha_list": [[1, 2, 3, 4]])");
        table += R"(, "raid_hykes_wave_dict": {)";
        constexpr int32_t levels = 4, phases = 3, difficulties = 2, rooms = 3;
        // One index runs through all 4 * 3 * 2 * 3 = 72 combinations, with the room changing
        // fastest and the level slowest. For i = 20 the room is 20 % 3 = 2, the difficulty 6 % 2 +
        // 1 = 1, the phase 3 % 3 = 0 and the level 20 / 18 + 1 = 2, so the key is "2012_1". Level
        // and difficulty count from 1, phase and room from 0.
        for (int32_t i = 0; i < levels * phases * difficulties * rooms; ++i) {
            const int32_t room = i % rooms, difficulty = i / rooms % difficulties + 1;
            const int32_t phase = i / (rooms * difficulties) % phases,
                          level = i / (rooms * difficulties * phases) + 1;
            // The four numbers stand in the key without separators, so each has to remain a single
            // digit for the key to be unambiguous.
            table += engine::Concat(i == 0 ? "" : ",", '"', level, phase, difficulty, room,
                                    R"(_1": {"percent": [100]})");
        }
        // The first brace closes raid_hykes_wave_dict, the second the whole table.
        return table + "}}";
    }

    // The texts of all these members come from static functions and constants only, so none of
    // them depends on a member declared before it.
    const TestTable<HeroConfigManager, HeroConfigVO> heroes_{"hero_config", Heroes()};
    const TestTable<CardConfigManager, CardConfigVO> cards_{"card_config", Growth()};
    // make_damage names a range of its own skill by select_range_id, and its frame lies within the
    // frames of that range: "strike" selects from 0 to 10 and hits at 5, "storm" selects from 0 to
    // 25 and hits at 4 and, behind a filter, at 12. Whoever moves a hit should keep it inside.
    const TestTable<SkillConfigManager, SkillConfigVO> skills_{"skill_config", R"({"skill_map": {
        "strike": {"int_id": 1, "timeline": [{"events": [
            {"from": 0, "to": 20, "play_animation": {"animation_name": "skill"}},
            {"from": 0, "to": 10, "select_range": {"range_id": 1, "range_type": 0, "args": [3]}},
            {"from": 5, "to": 5, "make_damage": {"select_range_id": 1, "skill_damage_id": 9001}}]}]},
        "storm": {"int_id": 2, "timeline": [
            {"events": [
                {"from": 0, "to": 20, "play_animation": {"animation_name": "skill"}},
                {"from": 0, "to": 25, "select_range": {"range_id": 1, "range_type": 1, "fellow_target": true, "args": [90, 4]}},
                {"from": 4, "to": 4, "make_damage": {"select_range_id": 1, "skill_damage_id": 9001}}]},
            {"has_filter": true, "filter_list": [{"check_state_and_logic": 768, "check_value": 50}], "events": [
                {"from": 12, "to": 12, "make_damage": {"select_range_id": 1, "skill_damage_id": 9001}}]}]},
        "call": {"int_id": 3, "timeline": [{"events": [
            {"from": 0, "to": 15, "play_animation": {"animation_name": "skill"}},
            {"from": 1, "to": 1, "ssummon_oilder": {"summon_id": "wolf", "count": 2, "need_random_offset": true,
                                                    "effect_prefab_path": "empty"}}]}]}}})"};
    // The wolf is what the skill "call" summons, two at a time; its key and id have to match the
    // summon_id in skills_.
    const TestTable<EnemyConfigManager, EnemyConfigVO> enemies_{"enemy_config", R"({
        "level_diff_reduce_damage": [0], "summon_skill": [{"type": 2, "args": [2]}],
        "summon_info": {"wolf": {
            "id": "wolf", "prefab": "wolf", "move_speed": 300, "size": 1, "base_damage": 7, "life_time": 300,
            "critical_rate": 20, "damage_add_value": [0.1, 0.1, 0.1], "attack_range": 1, "attack_speed": 0.5, "hp": 3}}})"};
    // In equipment_config, 1 to 3 have lv 1, 11 to 13 have lv 2, and 51 has lv 6. Only 51 belongs
    // to one hero, 600100; the others have -1. Formula 7 combines the indexes 1 and 2 and has
    // index 3 itself, which is that of pieces 3 and 13.
    const TestTable<ShopConfigManager, ShopConfigVO> shop_{"shop_config", R"({
        "buff_shop": [
            {"cost": 5, "cost_type": 2, "trigger_id": [501]}, {"cost": 5, "cost_type": 2, "trigger_id": [502]},
            {"cost": 8, "cost_type": 2, "trigger_id": [501]}, {"cost": 8, "cost_type": 2, "trigger_id": [502]},
            {"cost": 9, "cost_type": 2, "trigger_id": [501]}, {"cost": 9, "cost_type": 2, "trigger_id": [502]},
            {"cost": 9, "cost_type": 2, "trigger_id": [501]}],
        "soul_shop": [{"soul_up": 3, "res_up_cost": 20, "res_cost_type": 2}, {"soul_up": 5}],
        "hero_shop_list": [[600400], [600200], [600100], [600300]],
        "hero_shop_pool_setting": [{"colour": [9, 9, 9, 9]}, {"colour": [9, 9, 9, 9]}],
        "gold_tower": [{"cost": 9, "gold": [10, 11], "gold_addition": 0.5, "killed_monsters_number": 5},
                       {"cost": 9, "gold": [20, 31], "gold_addition": 0.5, "killed_monsters_number": 5}],
        "shop_refresh_time": [{}, {}, {"refresh_time": 300}, {"refresh_time": 200}],
        "equipment_shop": [
            {"random_box_level_cost": 5, "equipment_cost": 9, "equipment_sell": 5, "equipment_probability": [80, 20]},
            {"random_box_level_cost": 9, "equipment_cost": 9, "equipment_sell": 9, "equipment_probability": [0, 100]}],
        "equipment_boss_percent": [[50, 50], [50, 50], [0, 100]], "black_stroe_gacha_percent": [60, 40],
        "final_wave": 2, "final_shop": [{"id": 1, "step": 100, "number": [0, 2], "args": [50, 20]},
                                        {"id": 2, "type": 1, "step": 100, "number": [1], "args": [2]},
                                        {"id": 3, "type": 2, "step": 60, "number": [0]}],
        "vip_privilege": [
            {"index": 1, "vip_type": 2, "num": [40]}, {"index": 1, "vip_type": 8, "num": [2, 1]},
            {"index": 2, "vip_type": 5, "num": [9]}, {"index": 2, "vip_type": 11, "num": [2, 1]},
            {"index": 3, "vip_type": 1, "num": [2]}, {"index": 3, "vip_type": 6, "num": [4]}],
        "equipment_synthesis_probability": [70, 50, 50, 50, 50, 50],
        "equipment_formula": {"7": {"id": 7, "index": 3, "equipment_index": [1, 2]}},
        "formula_slot": [{"hero_quality": 0, "slot_num": 2}],
        "formula_level_up": [{"need_equip_lv": [1]}, {"need_equip_lv": [1, 2]}],
        "equipment_config": {
            "1": {"lv": 1, "index": 1, "strength": 10, "trigger_id": 501, "hero_config_id": -1},
            "2": {"lv": 1, "index": 2, "agility": 10, "trigger_id": 502, "hero_config_id": -1},
            "3": {"lv": 1, "index": 3, "trigger_id": -1, "hero_config_id": -1},
            "13": {"lv": 2, "index": 3, "trigger_id": 502, "hero_config_id": -1},
            "11": {"lv": 2, "index": 1, "strength": 30, "trigger_id": 501, "hero_config_id": -1},
            "12": {"lv": 2, "index": 2, "intelligence": 30, "trigger_id": 502, "hero_config_id": -1},
            "51": {"lv": 6, "index": 5, "trigger_id": -1, "hero_config_id": 600100}}})"};
    const TestTable<HykesConfigManager, HykesConfigVO> perks_{"hykes_config", Perks()};
    // The position of a list is the lv of its equipment in shop_ minus one: 1 to 3 come first, 11
    // and 12 second, 51 sixth. The empty lists keep the places of lv 3 to 5, so they can't be
    // dropped. Piece 13 is in none of them.
    static constexpr std::string_view draws_ =
        R"(, "equipment_gacha_list": [[1, 2, 3], [11, 12], [], [], [], [51]])";
    const TestTable<TowerBattleConfigManager, TowerBattleConfigVO> tower_{"tower_battle_config", Level("")};
    const TestTable<StoneBattleConfigManager, StoneBattleConfigVO> stone_{"stone_battle_config", Level("")};
    // The numbers in battle_equips have to be keys of equipment_config in shop_.
    const TestTable<StoryBattleConfigManager, StoryBattleConfigVO> story_{
        "story_battle_config", Level(R"(, "hp": 60, "population_limit": 5, "battle_equips": [1, 2, 3, 11])")};
    // Written out in full because Level() would add a level_glow, which this table does without.
    const TestTable<BossBattleConfigManager, BossBattleConfigVO> pve_{
        "boss_battle_config",
        engine::Concat(
            R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1", "ready_time": 60, "gold": 300}})",
            draws_, "}")};
    // The formation has two places, so shape, battle_site and anima_index have two entries each.
    // Both places ask for index 1, which all three animas have; those differ in lv, from 0 to 2.
    const TestTable<MagicFormationConfigManager, MagicFormationConfigVO> formations_{"magic_formation", R"({
        "formation": {"5": {"id": 5, "shape": [[0, 0], [1, 0]], "battle_site": [[0], [1]], "anima_index": [1, 1],
                            "center": 0, "trigger_id": [501, 501, 502]}},
        "anima": [{"id": 10, "lv": 0, "index": 1, "type": [0], "value": 20000},
                  {"id": 11, "lv": 1, "index": 1, "type": [5], "value": 20000},
                  {"id": 12, "lv": 2, "index": 1, "type": [0, 5], "value": 3, "val_type": 1}]})"};
    static constexpr std::string_view payments_ =
        R"(, "do_pay": [{"do_pay_time_index": 200, "gold": 40}, {"do_pay_time_index": 0, "gold": 100}])";
    static constexpr std::string_view talents_ =
        R"(, "secret_diction_talent": {"1": {"trigger_id": [501]}, "2": {"trigger_id": [502]}})";
    // "payments" takes any tables that belong beside level_info. A caller who passes his own
    // replaces the default and has to repeat payments_ to keep do_pay: gve_ and endless_ do so and
    // add talents_, while mgve_ passes "" and has no do_pay at all.
    static std::string CoopLevel(std::string_view more = "", std::string_view payments = payments_) {
        // What a mode adds comes before the common values of the same level, so it must not end
        // with a comma, nor repeat a key that follows, such as "gold" or "soul".
        return Level(
            engine::Concat(
                more,
                R"(, "gold": 300, "soul": 200, "population_limit": 10, "same_hero_can_battle_count": 2,
            "pop_add_exp": 4, "pop_wave_add_exp": 1, "add_exp_cost_gold": 9, "wave_mp": [5, 10],
            "population_shop": [{"exp": 6, "population_up": 5, "cost": 5, "hero_step": [50, 30, 15, 5], "add_soul_num": 1},
                                {"exp": 99999999, "population_up": 9, "cost": 5, "hero_step": [10, 30, 30, 30]}],
            "challenge_enemy": [
                {"enemy_id": "gold", "type": 0, "count": 2, "interval": 20, "cd": 30, "cost": {"type": 0, "count": 5}},
                {"enemy_id": "gold", "type": 1, "count": 3, "interval": 15, "cd": 50, "cost": {"type": 2, "count": 3}}])"),
            engine::Concat(draws_, payments));
    }
    const TestTable<PrologueBattleConfigManager, PrologueBattleConfigVO> prologue_{"prologue_battle_config",
                                                                                   CoopLevel()};
    // Each id in event_ids needs a row in game_event_param: wave 1 uses 1 and 3, wave 2 uses 2, 4
    // and 6. event_counts runs parallel to event_ids, so both lists of a wave must have the same
    // length.
    const TestTable<GveBattleConfigManager, GveBattleConfigVO> gve_{
        "gve_battle_config",
        CoopLevel(
            R"(, "battle_condition_id": -1, "final_wave_time": 10, "hero_transmit_cost": 3, "hero_transmit_cd": 60,
            "game_event_trigger": [{"wave": 1, "event_ids": [1, 3], "event_counts": [1, 1]}, {"wave": 2, "event_ids": [2, 4, 6], "event_counts": [1, 1, 1]}])",
            engine::Concat(payments_, talents_, R"(, "game_event_param": {
            "1": {"id": 1, "event_type": 1, "args": [60, 90], "enemy_id": "virtual_enemy_ice"},
            "2": {"id": 2, "event_type": 2, "args": [40, 150], "range": [1, 4]},
            "3": {"id": 3, "event_type": 3, "enemy_id": "runner", "range": [1, 4]},
            "4": {"id": 4, "event_type": 4, "args": [40, 150], "range": [2, 2]},
            "6": {"id": 6, "event_type": 6, "args": [30], "range": [1, 4]}})"))};
    // Two against each other, and as angels and demons.
    static std::string Duels() {
        // The inside of a level, without its closing brace, so that the same text can end there or
        // go on with more keys.
        constexpr std::string_view both = R"("map_key": "m1", "spawns_path": "t1", "ready_time": 60, "hp": 60,
            "gold": 300, "soul": 200, "same_hero_can_battle_count": 2, "pop_add_exp": 4, "add_exp_cost_gold": 9,
            "population_shop": [{"exp": 6, "population_up": 5, "cost": 5, "hero_step": [50, 30, 15, 5]},
                                {"exp": 99999999, "population_up": 9, "cost": 5, "hero_step": [10, 30, 30, 30]}],
            "challenge_enemy": [{"enemy_id": "gold", "type": 0, "count": 2, "interval": 20, "cd": 30, "cost": {"type": 0, "count": 5}}])";
        // Level 1 closes right after the common part. Level 2 continues it with the keys for
        // angels and demons, and so differs from level 1 in nothing else.
        return engine::Concat(R"({"level_info": {"1": {)", both, R"(}, "2": {)", both, R"(,
            "angle_and_demon_ready_time": 90, "angle_and_demon_wave_interval": 2,
            "crystal_attack_interval": [90, 60], "crystal_attack": [1, 2],
            "crystal_pos": [[24, 0], [24, 16]], "destroy_crystal_pos": [[24, 0], [24, 16]]}})",
                              draws_, "}");
    }
    const TestTable<PvpBattleConfigManager, PvpBattleConfigVO> duels_{"pvp_battle_config", Duels()};
    const TestTable<MgveBattleConfigManager, MgveBattleConfigVO> mgve_{
        "mgve_battle_config", CoopLevel(R"(, "final_wave_time": 10)", "")};
    // skip_wave occurs twice, in different objects: inside the level it lists the waves 1 and 2,
    // and beside level_info it holds their rows under level and wave, "1_1" and "1_2". In such a
    // row, skip_wave_list and enemy_id have two entries each. Every number in random_events has
    // its row in endless_random_events.
    const TestTable<EndlessBattleConfigManager, EndlessBattleConfigVO> endless_{
        "endless_battle_config",
        CoopLevel(R"(, "final_wave_time": 10, "hp": 60, "skip_wave": [1, 2], "random_events": [0, 1, 2, 3],
            "hero_transmit_cost": 3, "hero_transmit_cd": 60)",
                  engine::Concat(payments_, talents_, R"(, "skip_wave": {
            "1_1": {"skip_wave_list": [0, 1], "enemy_id": ["runner", "wave boss"]},
            "1_2": {"skip_wave_list": [0, 1], "enemy_id": ["empty", "runner"]}},
            "endless_random_events": [
                {"id": 0, "type": 0, "probability": 50, "args": [2, 3], "endless_enemy_list": [["runner"]]},
                {"id": 1, "type": 1, "probability": 100, "args": [4], "endless_enemy_list": [["walker"], ["gold_1"]]},
                {"id": 2, "type": 2, "probability": 30, "args": [3], "endless_enemy_list": [["walker", "runner"]]},
                {"id": 3, "type": 3, "probability": 50, "start_wave": 1, "endless_enemy_list": [["runner"]]}])"))};
    // This level has its own level_glow with six empty entries, where Level() would write 23.
    const TestTable<BSYZBattleConfigManager, BSYZBattleConfigVO> bsyz_{
        "bsyz_battle_config",
        engine::Concat(
            R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1", "ready_time": 60, "hp": 90,
            "soul": 200, "population_limit": 10, "pop_wave_add_exp": 1, "level_glow": [{}, {}, {}, {}, {}, {}],
            "population_shop": [{"exp": 6, "population_up": 5, "type": 2, "cost": 5, "hero_step": [50, 30, 15, 5]},
                                {"exp": 99999999, "population_up": 9, "type": 2, "cost": 5, "hero_step": [10, 30, 30, 30]}]}})",
            draws_, "}")};
    // battle_heros takes its ids from hero_rows and leaves out 600300, the one with an unlock
    // task. hp, phase_vo and make_enemy_interval have three entries each, and enemy_info has three
    // raiders.
    const TestTable<JSKPBattleConfigManager, JSKPBattleConfigVO> jskp_{
        "jskp_battle_config",
        engine::Concat(
            R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1", "ready_time": 60, "gold": 60,
            "population_limit": 10, "hp": [60, 30, 15], "total_morale": 30, "reduce_morale": 1, "reduce_interval": 40,
            "phase_vo": [{"attack_pos": 3, "max_gold": 300, "add_gold_by_time_index": 20},
                         {"attack_pos": 8, "max_gold": 300, "add_gold": 20, "add_morale": 9, "add_gold_by_time_index": 15},
                         {"attack_pos": 30, "max_gold": 200, "add_gold": 20, "add_morale": 9, "add_gold_by_time_index": 10}],
            "battle_heros": [[600100, 600200], [600400]], "target_ditai": [[0, 1], [2, 3]],
            "morale": [10, 20], "morale_trigger": [501, 502, 501],
            "make_enemy_door": [[0], [0]], "make_enemy_interval": [20, 30, 40],
            "population_shop": [{"exp": 20, "type": 2, "cost": 3, "hero_step": [60, 30, 10]},
                                {"exp": 99999999, "type": 5, "add_soul_num": 5, "hero_step": [10, 40, 50]}]}},
            "enemy_info": {"raider_0": {"count": 4, "interval": 9, "cost": 8}, "raider_1": {"count": 3, "interval": 12, "cost": 12},
                           "raider_2": {"count": 1, "interval": 9, "cost": 15}})",
            draws_, "}")};
    // These ids are a numbering of their own: piece 1 here is not piece 1 of equipment_config in
    // shop_. The key for the trigger also differs, "trigger" instead of "trigger_id".
    const TestTable<EndlessLevelCampaignConfigManager, EndlessLevelCampaignConfigVO> alchemy_{
        "endless_level_campaign", R"({"alchemy_level": [{"level": 1, "value": 4, "enemy_extra_count": 1}],
            "alchemy_equip_config": {
                "1": {"id": 1, "value": 1, "quality": 1, "trigger": -1, "hero_config_id": -1},
                "2": {"id": 2, "value": 2, "quality": 1, "trigger": 501, "hero_config_id": -1},
                "3": {"id": 3, "value": 3, "quality": 2, "trigger": 502, "hero_config_id": -1},
                "4": {"id": 4, "value": 4, "quality": 2, "trigger": -1, "hero_config_id": -1}}})"};
};

}  // namespace game
