/*
 * Checks what the value nodes of trigger graphs are worth. For each case a small pipeline is put
 * together as text, in which a passive start node leads to a print node that reads the node in
 * question, and the captured log gives the result. One table of cases is mainly about literals,
 * arithmetic and comparisons, the other about a filled hero, summoned soldier and player. Each
 * table shares one battle, whose units must be in place before the first case runs. The last test
 * counts random draws and ids to show that no value is kept between two reads.
 */
#include <gtest/gtest.h>

#include "base/fake_random.h"
#include "base/make.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/records/heroes.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

using engine::Concat;

// Wraps a node in a graph that prints it. A name may carry an output, as in "hero.2".
class TriggerValues : public TriggerGraphs {
  protected:
    // The order matters: Int, FP and Long are the indices 0, 2 and 3 into to_text below. Bool has
    // only a blank there and Text lies past the end, so both need their own case in the switch.
    enum As { Int, Bool, FP, Long, Text };

    // What the node is worth for a pipeline that works on enemy 7; "" for false.
    static std::string ValueOf(const TestBattle& battle, As as, std::string_view node,
                               std::string_view nodes) {
        constexpr std::string_view to_text[] = {"IntAsStringViewModel", "", "FPAsStringViewModel",
                                                "LongAsStringViewModel"};
        std::string print;
        switch (as) {
            case Bool:
                // A bool is not turned into text but picks a branch. Only the true side is wired,
                // which is why false prints nothing and comes back as "".
                print = Concat(R"("print": {"IFThenNode": {"in_condition": ")", node,
                               R"(", "out_result_true": "true"}}, "text": {"TextLiteralNode": "true"},
                                  "true": {"PrintNode": {"in_text": "text"}},)");
                break;
            case Text:
                print = Concat(R"("print": {"PrintNode": {"in_text": ")", node, R"("}},)");
                break;
            default:
                print = Concat(R"("print": {"PrintNode": {"in_text": "text"}}, "text": {")", to_text[as],
                               R"(": {"in_point": ")", node, R"("}},)");
        }
        // The parts are joined inside one pair of braces, so the first two end in a comma and the
        // caller's nodes must not. Those nodes must not reuse the names taken here either, such as
        // "start", "print" and "text".
        LoadPipeline(Concat(R"("start": {"HeroPassiveViewModel": {"out_point": "print"}},)", print, nodes));
        const engine::LogCapture log;
        // A passive start runs as soon as its trigger is added, so the log is complete when Do
        // returns.
        battle.Do([] { PlayerInGameManager::GetPlayer(1)->trigger_dispatch.AddTriggerRunTime(7, 7, 1); });
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << node;
        return Printed(log);
    }
};

// Enemy 7, a clone of a boss, with more health than 64 bits hold.
void MakeEnemy() {
    EnemyConfigComponent unit;
    unit.type_bit = EnemyType::NORMAL_BOSS | EnemyType::CLONE_ENEMY;
    unit.config = std::make_shared<EnemyConfigData>();
    HpComponentData health;
    // 4 * 9223372036854775807 = 36893488147419103228, which "enemy.2" has to print in full.
    health.hp = engine::BigInt(INT64_MAX) * 4;
    UnitTransform transform;
    // Seen from above this is 3 and 4 away from the origin, which the point left out of "within 5"
    // stands for. 3 * 3 + 4 * 4 = 5 * 5 puts it exactly on the limit; with the height of 1 counted
    // in, it would be outside.
    transform.Position = engine::FixedVec3{3, 1, 4};
    ECSDataManager& units = ECSDataManager::Instance();
    // One id ties the three records together as one enemy. It has to be the 7 that ValueOf passes
    // on.
    units.soliderConfigDataDict.TrySet(7, unit);
    units.soliderHpDataDict.TrySet(7, health);
    units.unitTransformDataDict.TrySet(7, transform);
}

// Many inputs have two forms, a literal such as "value_a" and a link to another node such as
// "in_point_a". An input left out counts as 0 or false: "5 / 0" and "long 7 % 0" name no divisor,
// and "not" turns its missing input into true. The keys are free text and also serve as the
// failure message.
constexpr std::string_view nodes = R"(
    "zero": {"IntLiteralNode": 0}, "minus one": {"IntLiteralNode": -1}, "six": {"IntLiteralNode": 6},
    "three": {"IntLiteralNode": 3}, "99": {"IntLiteralNode": 99}, "one half": {"FPLiteralNode": 0.5},
    "five": {"FPLiteralNode": 5}, "-1 1/2": {"FPLiteralNode": -1.5}, "5 billion": {"LongLiteralNode": 5000000000},
    "a": {"TextLiteralNode": "a"}, "b": {"TextLiteralNode": "b"}, "yes": {"BoolLiteralNode": {"value": true}},

    "7 / 0": {"IntDivisionNodeViewModel": {"value_a": 7, "value_b": 0}},
    "-7 / 2": {"IntDivisionNodeViewModel": {"value_a": -7, "value_b": 2}},
    "least / -1": {"IntDivisionNodeViewModel": {"value_a": -2147483648, "value_b": -1}},
    "-7 % 2": {"IntRemainderNodeViewModel": {"value_a": -7, "value_b": 2}},
    "least % -1": {"IntRemainderNodeViewModel": {"value_a": -2147483648, "value_b": -1}},
    "most + 1": {"IntSumNodeViewModel": {"value_a": 2147483647, "value_b": 1}},
    "max 3, 5": {"IntMaxNodeViewModel": {"value_a": 3, "value_b": 5}},
    "1 / 4": {"FPDivisionNodeViewModel": {"value_a": 1, "value_b": 4}},
    "5 / 0": {"FPDivisionNodeViewModel": {"in_point_a": "five"}},
    "9e18 * 10": {"LongProductNodeViewModel": {"value_a": 9000000000000000000, "value_b": 10}},
    "long -7 / 2": {"LongDivisionNodeViewModel": {"value_a": -7, "value_b": 2}},
    "long 7 % 0": {"LongRemainderNodeViewModel": {"value_a": 7}},

    "floor": {"FPAsIntViewModel": {"in_point": "-1 1/2"}}, "clamp": {"LongAsFPViewModel": {"in_point": "5 billion"}},
    "int of fixed": {"SMIDAsIntViewModel": {"in_point": "five"}}, "not": {"BoolenAsNotViewModel": {}},

    "3 >= 3": {"IntCompareNode": {"def_a": 3, "symbol": 1, "def_b": 3}},
    "3 ?? 3": {"IntCompareNode": {"def_a": 3, "symbol": 7, "def_b": 3}},
    "long 3 < 4": {"LongCompareNode": {"def_a": 3, "symbol": 2, "def_b": 4}},
    "a == b": {"StringCompareNode": {"in_left": "a", "in_right": "b"}},
    "a != b": {"StringCompareNode": {"in_left": "a", "symbol": 1, "in_right": "b"}},
    "6 shares bits with 3": {"DamageTypeCompareNode": {"in_left": "six", "in_right": "three"}},
    "6 is 3": {"SMIDCompareNode": {"in_left": "six", "in_right": "three"}},
    "within 5": {"V2DistanceCompareNode": {"in_a": "enemy.3", "in_d": "five"}},

    "physical": {"DamageTypeLiteralNode": 1}, "skill": {"ActionTypeLiteralNode": 131072},
    "far": {"ActionModeLiteralNode": 524288},
    "attack": {"AttackTypePackNodeViewModel": {"in_damage_type": "physical", "in_attack_type": "skill",
                                               "in_attack_mode": "far", "in_critical": "yes"}},
    "part of attack": {"AttackTypePropertyNodeViewModel": {"in_p": "attack"}},
    "vector": {"V3PackNodeViewModel": {"in_x": "one half", "in_y": "five", "in_z": "-1 1/2"}},
    "part of vector": {"V3PropertyNodeViewModel": {"in_p": "vector"}},

    "enemy": {"EnemyPropertyNodeViewModel": {"in_p": "start"}},
    "no enemy": {"EnemyPropertyNodeViewModel": {"in_p": "minus one"}},
    "no hero": {"HeroPropertyNodeViewModel": {"in_p": "minus one"}},
    "me": {"CurrentPlayerSMIDNode": {}}, "player": {"PlayerPropertyNodeViewModel": {"in_p": "me"}},
    "no player": {"PlayerPropertyNodeViewModel": {"in_p": "99"}})";

// Some values worked out: -7 / 2 is cut towards zero to -3 and leaves -1, whereas -1.5 as an int
// is rounded down to -2. 7 % 0 becomes 7 % 1 = 0. The least int divided by -1 would be 2147483648,
// which wraps back to the least. 6 and 3 are 110 and 011 in binary and share the middle bit. The
// attack is 1 + 131072 + 524288 = 655361, and the critical flag adds 1048576 to make 1703937.
TEST_F(TriggerValues, NodesWorkOutWhatTheyAreFor) {
    struct {
        // The type asked for is part of the case, as outputs are not converted: "enemy.1" is 2 as
        // an Int but 0 as an FP and false as a Bool.
        As as;
        // What a symbol means depends on its node: 1 is "at least" between ints but "unequal"
        // between texts. Lookups that find nothing differ too: the enemy node is worth 0, while
        // the hero node hands back the -1 it was given and the player node the 99.
        std::string_view node, value;
    } const cases[] = {
        // Integers wrap, dividing by 0 divides by 1, and what is too large for a type is its largest value.
        {Int, "7 / 0", "7"},
        {Int, "-7 / 2", "-3"},
        {Int, "least / -1", "-2147483648"},
        {Int, "-7 % 2", "-1"},
        {Int, "least % -1", "0"},
        {Int, "most + 1", "-2147483648"},
        {Int, "max 3, 5", "5"},
        {FP, "1 / 4", "0.25"},
        {FP, "5 / 0", "5"},
        {Long, "9e18 * 10", "90000000000000000000"},
        {Long, "long -7 / 2", "-3"},
        {Long, "long 7 % 0", "0"},
        {Int, "floor", "-2"},
        {FP, "clamp", "2147483647"},
        {Bool, "not", "true"},

        // Unknown symbols stand for "unequal".
        {Bool, "3 >= 3", "true"},
        {Bool, "3 ?? 3", ""},
        {Bool, "long 3 < 4", "true"},
        {Bool, "a == b", ""},
        {Bool, "a != b", "true"},
        {Bool, "6 shares bits with 3", "true"},
        {Bool, "6 is 3", ""},
        {Bool, "within 5", "true"},

        {Int, "attack", "1703937"},
        {Int, "part of attack.1", "131072"},
        {Int, "part of attack.2", "524288"},
        {Bool, "part of attack.3", "true"},
        {FP, "part of vector.2", "-1.5"},
        {FP, "part of vector.3", "0"},

        // What the event has brought and, behind it, the pipeline itself.
        {Int, "start", "7"},
        {Int, "start.2", "0"},
        {Int, "start.-1", "0"},

        {Int, "enemy.1", "2"},
        {Long, "enemy.2", "36893488147419103228"},
        {Int, "no enemy", "0"},
        {Int, "no hero", "-1"},
        {Int, "no hero.1", "1"},
        {Int, "player.10", "10"},
        {Int, "no player", "99"},
        {FP, "no player.1", "0"},

        // Values of another type are 0.
        {Int, "int of fixed", "0"},
        {FP, "enemy.1", "0"},
        {Bool, "enemy.1", ""},
    };
    TestBattle battle;
    battle.Do(MakeEnemy);
    for (const auto& one : cases) {
        EXPECT_EQ(ValueOf(battle, one.as, one.node, nodes), one.value) << one.node;
    }
}

// Hero 9 and its summoned soldier 8, each value another one.
void MakeHeroAndSummon() {
    // The hero is given only the addresses of its two rows, so these are static and outlive it.
    static const HeroDataVO hero_row = [] {
        HeroDataVO row;
        row.hero_config_id = 600200;
        row.hero_style = 12;
        row.attack_type = 3;
        row.colour = 2;
        row.fetters_id = {"a", "b", "a"};
        row.attack_range = 6;
        row.skill_range = 7;
        return row;
    }();
    static const SkinDataVO skin_row = [] {
        SkinDataVO row;
        row.skill_id = "s1";
        return row;
    }();
    const engine::Shared<BasicHero> hero = tolvi::Make<BasicHero>(9);
    hero->player_session_id = 1;
    hero->heroConfigData = &hero_row;
    hero->heroSkinData = &skin_row;
    // Attack and offset are read as one: "hero.2" is 100 + 5 = 105.
    hero->attack = 100;
    hero->basic_attack_offset = 5;
    hero->strength = 21;
    hero->agility = 22;
    hero->intelligence = 23;
    hero->attack_count = 24;
    hero->level = 25;
    // The place comes out as 26 and 27, without the height of 1 between them. The aim point below
    // works the same way and gives 36 and 37.
    hero->hero_pos = engine::FixedVec3{26, 1, 27};
    // 30 is written first, yet index 0 of "hero.11" is expected to be 7, the smallest.
    hero->attack_enemy_targets = {30, 7, 12};
    hero->skill_enemy_targets = {31};
    hero->star = 3;
    hero->last_skill_index_time = 32;
    hero->passive_buff_caster_id = 33;
    hero->quality_level = 34;
    hero->skill_cost_mp = 35;
    hero->hand_skill_target_pos = {36, 1, 37};
    hero->ditai_index = 1;
    hero->skin_id = 600300;
    hero->is_supper_hero = true;
    PlayerInBattleEquipmentVO item;
    item.equipment_config_id = 38;
    // The only item: index 0 gives its 38, and index 8, past the end, gives 0 without logging an
    // error.
    hero->equipment_backpack.Add(engine::MakeShared<const PlayerInBattleEquipmentVO>(item));
    BasicHeroManager::Instance().RegisterSM(hero);

    // Static like the hero's rows, since the component below takes its address.
    static const SummonSoliderConfigData summon_row{.summon_config_id = "wolf",
                                                    .attack_speed = 41,
                                                    .is_near_attack_mode = true,
                                                    .is_resist_enemy = true,
                                                    .hp = 42};
    SummonSoliderConfigComponent config;
    config.config = &summon_row;
    SummonSoliderData summon;
    summon.damage = 43;
    summon.move_speed = 44;
    UnitTransform place;
    place.Position = engine::FixedVec3{45, 1, 46};
    ECSDataManager& units = ECSDataManager::Instance();
    units.summonSoliderConfigDataDict.TrySet(8, config);
    units.summonSoliderDataDict.TrySet(8, summon);
    units.unitTransformDataDict.TrySet(8, place);

    PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
    player.SetGold(51);
    player.SetSoul(52);
    // "player.3" lists the heroes in battle, so this one entry makes its count 1.
    player.heroInBattleSMID.Add(9);
    player.all_ready_fetter_list.Set({"a", "c", "d"});
    player.enemy_count = 53;
    player.gve_hero_all_quality_level = 54;
    player.additional_interest_gold = 55;
    player.refresh_shop_is_free = true;
    player.population_limit = 56;
    player.population = 57;
    player.current_pop_exp = 58;
}

// Graphs name them by their numbers.
TEST_F(TriggerValues, UnitsAndPlayersHaveTheirProperties) {
    // The number after the dot picks the property. Places and lists go through one more node
    // before they are printed: a place through V2PropertyNodeViewModel, whose own value is the
    // first coordinate and whose ".1" is the second, a list through a node that takes one element
    // or counts them.
    constexpr std::string_view units = R"(
        "8": {"IntLiteralNode": 8}, "9": {"IntLiteralNode": 9}, "me": {"CurrentPlayerSMIDNode": {}},
        "hero": {"HeroPropertyNodeViewModel": {"in_p": "9"}}, "summon": {"SummonPropertyNodeViewModel": {"in_p": "8"}},
        "player": {"PlayerPropertyNodeViewModel": {"in_p": "me"}}, "0": {"IntLiteralNode": 0},
        "hero place": {"V2PropertyNodeViewModel": {"in_p": "hero.10"}},
        "aim": {"V2PropertyNodeViewModel": {"in_p": "hero.27"}},
        "summon place": {"V2PropertyNodeViewModel": {"in_p": "summon.8"}},
        "attacked": {"EnemyListGetElementNodeViewModel": {"in_source": "hero.11", "in_index": "0"}},
        "in reach": {"EnemyListGetElementNodeViewModel": {"in_source": "hero.12", "in_index": "0"}},
        "with bonds": {"HeroListGetElementNodeViewModel": {"in_source": "hero.14", "in_index": "0"}},
        "item": {"IntListGetElementNodeViewModel": {"in_source": "hero.21", "in_index": "0"}},
        "no item": {"IntListGetElementNodeViewModel": {"in_source": "hero.21", "in_index": "8"}},
        "heroes": {"HeroListPropertyNodeViewModel": {"in_p": "player.3"}},
        "bond a": {"TextLiteralNode": "a"}, "has a": {"FetterCompareNode": {"in_right": "bond a"}},
        "lacks a": {"FetterCompareNode": {"in_right": "bond a", "symbol": 1}})";
    // "hero.8" is 524288 + 65536 + 2 = 589826, where 524288 is the number that "far" has in the
    // nodes further up.
    struct {
        As as;
        std::string_view node, value;
    } const cases[] = {
        {Long, "hero.2", "105"},    {FP, "hero.3", "21"},       {FP, "hero.4", "22"},
        {FP, "hero.5", "23"},       {Int, "hero.6", "24"},      {Int, "hero.7", "12"},
        {Int, "hero.8", "589826"},  {Int, "hero.9", "25"},      {FP, "hero place", "26"},
        {FP, "hero place.1", "27"}, {Int, "attacked", "7"},     {Int, "in reach", "31"},
        {Int, "hero.13", "7"},      {Int, "with bonds", "9"},   {Text, "hero.15", "s1"},
        {Int, "hero.18", "3"},      {Int, "hero.19", "2"},      {Int, "hero.20", "2"},
        {Int, "item", "38"},        {Int, "no item", "0"},      {Int, "hero.22", "32"},
        {Int, "hero.23", "600200"}, {Int, "hero.24", "33"},     {Int, "hero.25", "34"},
        {Int, "hero.26", "35"},     {FP, "aim", "36"},          {FP, "aim.1", "37"},
        {Int, "hero.28", "1"},      {Int, "hero.29", "600300"}, {FP, "hero.30", "6"},
        {FP, "hero.31", "7"},       {Bool, "hero.32", "true"},

        {Text, "summon.1", "wolf"}, {Long, "summon.2", "43"},   {Int, "summon.3", "42"},
        {FP, "summon.4", "41"},     {FP, "summon.5", "44"},     {Bool, "summon.6", "true"},
        {Bool, "summon.7", "true"}, {FP, "summon place", "45"}, {FP, "summon place.1", "46"},

        {FP, "player.1", "51"},     {FP, "player.2", "52"},     {Int, "heroes", "1"},
        {FP, "player.4", "0"},      {Int, "player.5", "3"},     {Int, "player.6", "53"},
        {Int, "player.7", "54"},    {FP, "player.8", "55"},     {Bool, "player.9", "true"},
        {Int, "player.11", "56"},   {Int, "player.12", "57"},   {Int, "player.13", "0"},
        {Int, "player.14", "58"},   {Bool, "has a", "true"},    {Bool, "lacks a", ""},
    };
    TestBattle battle;
    battle.Do(MakeHeroAndSummon);
    for (const auto& one : cases) {
        EXPECT_EQ(ValueOf(battle, one.as, one.node, units), one.value) << one.node;
    }
}

// The left side of "and" is missing and so false, yet the right side is still worked out. It reads
// "compare", which asks "random" once for each of its sides: two draws. Stopping early would make
// none, and keeping the first answer would make one.
TEST_F(TriggerValues, EveryNodeIsReadWheneverItIsAskedFor) {
    TestBattle battle;
    LoadPipeline(R"(
        "start": {"HeroPassiveViewModel": {"out_point": "if"}},
        "if": {"IFThenNode": {"in_condition": "and", "out_result_true": "end", "out_result_false": "end"}},
        "and": {"BoolAndCompareNode": {"in_right": "compare"}},
        "compare": {"IntCompareNode": {"in_left": "random", "in_right": "random"}},
        "random": {"IntRandomNodeViewModel": {"value_a": 0, "value_b": 100}},
        "end": {"SequenceNode": {"out_list": ["first", "second"]}},
        "id": {"CreateNewSMIDNode": {}}, "text": {"IntAsStringViewModel": {"in_point": "id"}},
        "first": {"PrintNode": {"in_text": "text"}}, "second": {"PrintNode": {"in_text": "text"}})");
    const engine::LogCapture log;
    int32_t trigger = 0;
    battle.Do([&] {
        // Taken directly before the trigger is added, so that draws made while the battle was set
        // up don't count.
        const int32_t draws = tolvi::FakeRandom::index();
        trigger = PlayerInGameManager::GetPlayer(1)->trigger_dispatch.AddTriggerRunTime(1, 1, 1);
        EXPECT_EQ(tolvi::FakeRandom::index(), draws + 2) << "the left side was false already";
    });
    // The trigger has taken an id, and its pipeline another one.
    EXPECT_EQ(Printed(log), Concat(trigger + 2, ' ', trigger + 3));
}

}  // namespace
}  // namespace game
