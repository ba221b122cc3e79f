#include <gtest/gtest.h>

#include "base/fake_random.h"
#include "battle/loop/ecs_data_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

class TriggerValues : public TriggerGraphs {};

// Enemy 7, a clone of a boss, with more health than 64 bits hold.
void MakeEnemy() {
    EnemyConfigComponent unit;
    unit.type_bit = EnemyType::NORMAL_BOSS | EnemyType::CLONE_ENEMY;
    unit.config = std::make_shared<EnemyConfigData>();
    HpComponentData health;
    health.hp = engine::BigInt(INT64_MAX) * 4;
    UnitTransform transform;
    transform.Position = engine::FixedVec3{3, 1, 4};
    ECSDataManager& units = ECSDataManager::Instance();
    units.soliderConfigDataDict.TrySet(7, unit);
    units.soliderHpDataDict.TrySet(7, health);
    units.unitTransformDataDict.TrySet(7, transform);
}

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

TEST_F(TriggerValues, NodesWorkOutWhatTheyAreFor) {
    enum As { Int, Bool, FP, Long };
    struct {
        As as;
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
    constexpr std::string_view to_text[] = {"IntAsStringViewModel", "", "FPAsStringViewModel",
                                            "LongAsStringViewModel"};
    TestBattle battle;
    battle.Do(MakeEnemy);
    for (const auto& one : cases) {
        const std::string print =
            one.as == Bool
                ? engine::Concat(R"("print": {"IFThenNode": {"in_condition": ")", one.node,
                                 R"(", "out_result_true": "true"}}, "text": {"TextLiteralNode": "true"},
                                            "true": {"PrintNode": {"in_text": "text"}},)")
                : engine::Concat(R"("print": {"PrintNode": {"in_text": "text"}}, "text": {")",
                                 to_text[one.as], R"(": {"in_point": ")", one.node, R"("}},)");
        LoadPipeline(
            engine::Concat(R"("start": {"HeroPassiveViewModel": {"out_point": "print"}},)", print, nodes));
        const engine::LogCapture log;
        battle.Do([] { PlayerInGameManager::GetPlayer(1)->trigger_dispatch.AddTriggerRunTime(7, 7, 1); });
        EXPECT_EQ(Printed(log), one.value) << one.node;
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << one.node;
    }
}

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
        const int32_t draws = tolvi::FakeRandom::index();
        trigger = PlayerInGameManager::GetPlayer(1)->trigger_dispatch.AddTriggerRunTime(1, 1, 1);
        EXPECT_EQ(tolvi::FakeRandom::index(), draws + 2) << "the left side was false already";
    });
    // The trigger has taken an id, and its pipeline another one.
    EXPECT_EQ(Printed(log), engine::Concat(trigger + 2, ' ', trigger + 3));
}

}  // namespace
}  // namespace game
