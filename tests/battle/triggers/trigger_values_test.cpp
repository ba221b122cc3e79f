#include <gtest/gtest.h>

#include "base/fake_random.h"
#include "battle/loop/ecs_data_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

using engine::Fixed;

// Works out the node "x" of a graph that runs for enemy 7, and answers it as text.
class Graph {
  public:
    Graph() {
        battle_.Do([] {
            EnemyConfigComponent config;
            config.type_bit = 131074;
            auto data = std::make_shared<EnemyConfigData>();
            data->config_id = "ogre";
            config.config = data;
            HpComponentData health;
            health.hp = engine::BigInt(INT64_MAX) * 4;
            UnitTransform transform;
            transform.Position = engine::FixedVec3{3, 1, 4};
            ECSDataManager& units = ECSDataManager::Instance();
            units.soliderConfigDataDict.TrySet(7, config);
            units.soliderHpDataDict.TrySet(7, health);
            units.unitTransformDataDict.TrySet(7, transform);
        });
    }

    std::string Evaluate(std::string_view kind, std::string_view nodes) {
        const std::string text = kind.empty() ? "x" : "as text";
        const std::string conversion =
            kind.empty() ? "" : engine::Concat(R"("as text": {")", kind, R"(": {"in_point": "x"}},)");
        const bool is_bool = kind == "bool";
        LoadPipeline(engine::Concat(
            R"("start": {"HeroPassiveViewModel": {"out_point": ")", is_bool ? "if" : "print", R"("}},)",
            is_bool ? R"("if": {"IFThenNode": {"in_condition": "x", "out_result_true": "yes"}},
                         "true": {"TextLiteralNode": "true"}, "yes": {"PrintNode": {"in_text": "true"}},)"
                    : engine::Concat(conversion, R"("print": {"PrintNode": {"in_text": ")", text, R"("}},)"),
            nodes));
        const engine::LogCapture log;
        battle_.Do([] { PlayerInGameManager::GetPlayer(1)->trigger_dispatch.AddTriggerRunTime(7, 7, 1); });
        EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << nodes;
        return Printed(log);
    }

  private:
    TestBattle battle_;
};

TEST(TriggerValues, NodesWorkOutWhatTheyAreFor) {
    constexpr auto integer = "IntAsStringViewModel", fixed = "FPAsStringViewModel",
                   big = "LongAsStringViewModel";
    struct {
        std::string_view kind, nodes, value;
    } const cases[] = {
        // Integers wrap, and dividing by 0 divides by 1.
        {integer, R"("x": {"IntDivisionNodeViewModel": {"value_a": 7, "value_b": 0}})", "7"},
        {integer, R"("x": {"IntDivisionNodeViewModel": {"value_a": -7, "value_b": 2}})", "-3"},
        {integer, R"("x": {"IntDivisionNodeViewModel": {"value_a": -2147483648, "value_b": -1}})",
         "-2147483648"},
        {integer, R"("x": {"IntRemainderNodeViewModel": {"value_a": -7, "value_b": 2}})", "-1"},
        {integer, R"("x": {"IntRemainderNodeViewModel": {"value_a": -2147483648, "value_b": -1}})", "0"},
        {integer, R"("x": {"IntSumNodeViewModel": {"value_a": 2147483647, "value_b": 1}})", "-2147483648"},
        {integer, R"("x": {"IntMaxNodeViewModel": {"value_a": 3, "value_b": 5}})", "5"},
        {integer, R"("x": {"FPAsIntViewModel": {"in_point": "y"}}, "y": {"FPLiteralNode": -1.5})", "-2"},
        {fixed, R"("x": {"FPDivisionNodeViewModel": {"value_a": 1, "value_b": 4}})", "0.25"},
        {fixed, R"("x": {"FPDivisionNodeViewModel": {"value_a": 1.5, "value_b": 0}})", "1.5"},
        {fixed, R"("x": {"LongAsFPViewModel": {"in_point": "y"}}, "y": {"LongLiteralNode": 5000000000})",
         "2147483647"},
        {big, R"("x": {"LongProductNodeViewModel": {"value_a": 9000000000000000000, "value_b": 10}})",
         "90000000000000000000"},
        {big, R"("x": {"LongRemainderNodeViewModel": {"value_a": -7, "value_b": 0}})", "0"},
        {big, R"("x": {"LongDivisionNodeViewModel": {"value_a": -7, "value_b": 2}})", "-3"},

        // Symbol 7 is as good as 5: unequal.
        {"bool", R"("x": {"IntCompareNode": {"def_a": 3, "symbol": 1, "def_b": 3}})", "true"},
        {"bool", R"("x": {"IntCompareNode": {"def_a": 3, "symbol": 7, "def_b": 3}})", ""},
        {"bool", R"("x": {"LongCompareNode": {"def_a": 3, "symbol": 2, "def_b": 4}})", "true"},
        {"bool", R"("x": {"StringCompareNode": {"in_left": "y", "symbol": 1, "in_right": "z"}},
                    "y": {"TextLiteralNode": "a"}, "z": {"TextLiteralNode": "b"})",
         "true"},
        {"bool", R"("x": {"DamageTypeCompareNode": {"in_left": "y", "in_right": "z"}},
                    "y": {"IntLiteralNode": 6}, "z": {"IntLiteralNode": 3})",
         "true"},
        {"bool", R"("x": {"SMIDCompareNode": {"in_left": "y", "in_right": "z"}},
                    "y": {"IntLiteralNode": 6}, "z": {"IntLiteralNode": 3})",
         ""},
        {"bool",
         R"("x": {"V2DistanceCompareNode": {"in_a": "y.3", "in_b": "z", "in_d": "five"}}, "five": {"FPLiteralNode": 5},
                    "y": {"EnemyPropertyNodeViewModel": {"in_p": "start"}}, "z": {"V2PackNodeViewModel": {}})",
         "true"},
        {"bool", R"("x": {"BoolenAsNotViewModel": {}})", "true"},

        // A word of attack flags: physical, skill, far, critical.
        {integer,
         R"("x": {"AttackTypePackNodeViewModel": {"in_damage_type": "a", "in_attack_type": "b", "in_attack_mode": "c", "in_critical": "d"}},
                     "a": {"DamageTypeLiteralNode": 1}, "b": {"ActionTypeLiteralNode": 131072},
                     "c": {"ActionModeLiteralNode": 524288}, "d": {"BoolLiteralNode": {"value": true}})",
         "1703937"},
        {integer,
         R"("y": {"AttackTypePropertyNodeViewModel": {"in_p": "a"}}, "a": {"IntLiteralNode": 1703937},
                     "x": {"IntSumNodeViewModel": {"in_point_a": "y.1", "in_point_b": "y.2"}})",
         "655360"},
        {"bool", R"("y": {"AttackTypePropertyNodeViewModel": {"in_p": "a"}}, "a": {"IntLiteralNode": 1703937},
                    "x": {"BoolOrCompareNode": {"in_left": "y.3"}})",
         "true"},
        {fixed,
         R"("p": {"V3PackNodeViewModel": {"in_x": "a", "in_y": "b", "in_z": "c"}}, "q": {"V3PropertyNodeViewModel": {"in_p": "p"}},
                   "a": {"FPLiteralNode": 1}, "b": {"FPLiteralNode": 2}, "c": {"FPLiteralNode": 3},
                   "x": {"FPSumNodeViewModel": {"in_point_a": "q.2", "in_point_b": "q.3"}})",
         "3"},

        // The event: its target, and behind the last value the pipeline itself.
        {integer, R"("x": {"SMIDAsIntViewModel": {"in_point": "start"}})", "7"},
        {"bool", R"("x": {"IntCompareNode": {"in_left": "start.1", "symbol": 0}})", "true"},
        {integer, R"("x": {"SMIDAsIntViewModel": {"in_point": "start.2"}})", "0"},
        {integer, R"("x": {"SMIDAsIntViewModel": {"in_point": "start.-1"}})", "0"},

        // Properties of the enemy, of players and of nobody.
        {integer,
         R"("y": {"EnemyPropertyNodeViewModel": {"in_p": "start"}}, "x": {"SMIDAsIntViewModel": {"in_point": "y.1"}})",
         "2"},
        {big,
         R"("y": {"EnemyPropertyNodeViewModel": {"in_p": "start"}}, "x": {"LongSumNodeViewModel": {"in_point_a": "y.2"}})",
         "36893488147419103228"},
        {"",
         R"("y": {"EnemyPropertyNodeViewModel": {"in_p": "start"}}, "x": {"LongAsStringViewModel": {"in_point": "y.2"}})",
         "36893488147419103228"},
        {integer,
         R"("y": {"EnemyPropertyNodeViewModel": {"in_p": "z"}}, "z": {"IntLiteralNode": -1}, "x": {"SMIDAsIntViewModel": {"in_point": "y"}})",
         "0"},
        {integer,
         R"("y": {"HeroPropertyNodeViewModel": {"in_p": "z"}}, "z": {"IntLiteralNode": -1}, "x": {"SMIDAsIntViewModel": {"in_point": "y"}})",
         "-1"},
        {integer,
         R"("y": {"HeroPropertyNodeViewModel": {}}, "x": {"SMIDAsIntViewModel": {"in_point": "y.1"}})", "1"},
        {integer,
         R"("y": {"PlayerPropertyNodeViewModel": {"in_p": "z"}}, "z": {"IntLiteralNode": 99}, "x": {"SMIDAsIntViewModel": {"in_point": "y"}})",
         "99"},
        {integer,
         R"("y": {"PlayerPropertyNodeViewModel": {"in_p": "z"}}, "z": {"CurrentPlayerSMIDNode": {}}, "x": {"SMIDAsIntViewModel": {"in_point": "y.10"}})",
         "10"},

        // Values of another type are 0.
        {integer, R"("x": {"SMIDAsIntViewModel": {"in_point": "y"}}, "y": {"FPLiteralNode": 3})", "0"},
        {fixed,
         R"("x": {"FPSumNodeViewModel": {"in_point_a": "y.1"}}, "y": {"EnemyPropertyNodeViewModel": {"in_p": "start"}})",
         "0"},
    };
    Graph graph;
    for (const auto& one : cases) EXPECT_EQ(graph.Evaluate(one.kind, one.nodes), one.value) << one.nodes;
}

TEST(TriggerValues, EveryNodeIsReadWheneverItIsAskedFor) {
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
