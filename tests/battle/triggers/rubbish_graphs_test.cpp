/*
 * Plays battles with trigger tables that make no sense and checks that they come to an end with
 * the same result. A seeded generator walks the type descriptions of the config and fills the
 * fields with small numbers. The table then goes to the config manager, and a battle of two
 * players raises trigger events for three frames and is boiled down to a string, which must be
 * equal at two game speeds. A second test uses small hand-written graphs that run in circles.
 */
#include <gtest/gtest.h>
#include <random>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "base/make.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "engine/core/log.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

class TriggerGraphsUntrusted : public TriggerGraphs {};

// Fills the table with nodes that lead anywhere: to other kinds, past the end of their lists, in circles.
class Rubbish {
  public:
    explicit Rubbish(uint32_t seed) : random_(seed) {}

    TriggerConfigV2VO Table() {
        TriggerConfigV2VO table;
        Fill(TriggerConfigV2VO::Type, &table);
        // The key is the type plus 2, so type -1 gets key 1. PlayWith counts on this shift when it
        // starts the condition with HERO_BEFORE_ON_GROUND + 2.
        for (int32_t type = -1; type <= TriggerType::COUNT; ++type) {
            TriggerDataConfigV2VO& trigger = table.triggers.Add(type + 2);
            // No pipeline is added under "absent", so looking up an id that leads to nothing is
            // tried as well.
            trigger.pipelines_ids = {"p", "absent"};
            TriggerPipelineConfigV2VO& pipeline = trigger.pipelines.Add("p");
            pipeline.id = "p";
            pipeline.trigger_type_id = type;
            // Draws 0 to 6. A list filled with 6 items ends at index 5, so 6 points just past its
            // end.
            pipeline.event_node_index = Below(nodes + 1);
        }
        return table;
    }

  private:
    static constexpr int nodes = 6;  // of each kind
    static constexpr int32_t steps[] = {0,   1,   2,   3,   4,   5,   6,   7,   8,   9,   45,  48,  51,  54,
                                        56,  60,  62,  63,  64,  65,  66,  67,  112, 114, 129, 130, 131, 132,
                                        137, 138, 139, 147, 148, 150, 151, 152, 155, 159, 160, 161, 162, 163,
                                        163, 164, 165, 167, 171, 173, 175, 176, 181, 183, 188, 189, 190, 191};

    // Draws from 0 to end - 1, so end must be at least 1. The standard leaves the algorithm of the
    // distribution open, so a seed gives the same table only with the same standard library.
    int Below(int end) { return std::uniform_int_distribution<int>(0, end - 1)(random_); }

    // Works with FillValue in turns: this goes over the fields of a record, and FillValue comes
    // back here for rows and for list items that hold rows.
    void Fill(const tolvi::RecordType& type, void* record) {
        for (const tolvi::Field& field : type.fields) FillValue(field.name, *field.type, field.In(record));
        // Steps mostly lead to steps, or nothing would happen.
        if (&type == &TriggerOutPoint::Type && Below(10) > 0) {
            // Replaces the node_id that the loop above has just drawn, so it has to come after the
            // loop. One out point in ten keeps its number from 0 to 191, whatever that leads to.
            static_cast<TriggerOutPoint*>(record)->node_id =
                steps[static_cast<size_t>(Below(std::size(steps)))];
        }
    }
    void FillValue(std::string_view name, const tolvi::ValueType& type, void* value) {
        switch (type.kind) {
            // A node_index is 0 to 6, less 1 in one draw out of 50, so -1 needs a 0 and that draw
            // together and stays rare. Other integers run from -1 to 4.
            case tolvi::Kind::Int32:
                *static_cast<int32_t*>(value) = name == "node_id"      ? Below(192)
                                                : name == "node_index" ? Below(nodes + 1) - (Below(50) == 0)
                                                                       : Below(6) - 1;
                return;
            case tolvi::Kind::Int64:
                *static_cast<int64_t*>(value) = Below(5) - 2;
                return;
            case tolvi::Kind::Fixed:
                *static_cast<engine::Fixed*>(value) = Below(5) - 2;
                return;
            case tolvi::Kind::Row:
                // One row in ten is left out, so code that expects a row also meets its absence.
                if (Below(10) > 0) Fill(*type.record, type.resize(value, 1));
                return;
            case tolvi::Kind::List: {
                // Of branches there are fewer, or a run would hardly ever come to its end.
                const int count = name == "out_list" ? 2 : nodes;
                char* item = static_cast<char*>(type.resize(value, static_cast<size_t>(count)));
                // Items lie one behind the other, type.item->size bytes apart. They are filled
                // under the name of the list, so the rules that go by name hold for them too.
                for (int i = 0; i < count; ++i, item += type.item->size) FillValue(name, *type.item, item);
                return;
            }
            default:
                // Values of other kinds stay as they were.
                return;
        }
    }

    std::mt19937 random_;
};

// Hero 3 and enemy 4, whom graphs may well find: their numbers are small ones.
void MakeUnits() {
    BasicHeroManager::Instance().RegisterSM(tolvi::Make<BasicHero>(3));
    ECSDataManager& units = ECSDataManager::Instance();
    EnemyConfigComponent enemy;
    // A default config object and not a null pointer, so whoever reads the enemy's config has
    // something to read.
    enemy.config = std::make_shared<EnemyConfigData>();
    units.soliderConfigDataDict.TrySet(4, enemy);
    units.soliderHpDataDict.TrySet(4, {});
    units.unitTransformDataDict.TrySet(4, {});
    GVESoldierSystem::Instance().soldier_data_list.TrySet(4, {});
}

// Next to the digest the result holds the random index and the id counter, so two runs that end
// alike but drew a different number of random numbers or ids still differ.
std::string PlayWith(const TriggerConfigV2VO& table, engine::Fixed game_speed) {
    TriggerConfigManagerV2::Instance().Read(FileOf(table));
    TestBattle battle({.players = 2, .game_speed = game_speed});
    battle.Do(MakeUnits);
    for (int frame = 0; frame < 3; ++frame) {
        battle.Do([&] {
            for (const int32_t player : {1, 2}) {
                PlayerTriggerDispatch& triggers = PlayerInGameManager::GetPlayer(player)->trigger_dispatch;
                // The triggers are added in frame 0 only and stay for the later frames. Odd keys
                // pass -1 as the last argument and even keys pass 3, so key 1 gets -1 and key 2
                // gets hero 3.
                for (const int32_t trigger : frame == 0 ? table.triggers.Keys() : std::vector<int32_t>()) {
                    triggers.AddTriggerRunTime(player, 3, trigger, trigger % 2 ? -1 : 3);
                }
                // The events name hero 3 and enemy 4 from MakeUnits, so nodes that look up their
                // source or target can find one.
                triggers.DoTriggerHeroOnMakeDamage(3, 4, 100, 10, 1, 1);
                triggers.DoHeroOnDoAttack(3, 10, 4);
                triggers.DoHeroOnKillEnemy(3, 0, 4);
                triggers.DoTriggerEnemyDead(3, 4, 0, 1, 1);
                triggers.DoTriggerHeroOnGround(3);
                triggers.DoFetterOnActive(0, {}, true);
                triggers.DoHeroOnHeroEquipmentItem(3, 5, 1, 1);
                triggers.DoPlayerOnWave(frame);
                triggers.DoEnemyHurt(3, 4, 10, 0);
                triggers.DoPlayerBuyBlackStoreEquipment(5, 1, 1, 100);
                triggers.BattleConditionInit(TriggerType::HERO_BEFORE_ON_GROUND + 2);
                triggers.PreviewBattleCondition(1);
                // With no skill action in the table the id 0 is asked for, which also tries an id
                // that is not there.
                triggers.SkillEditorDoPipeline(
                    table.skill_actions.Empty() ? 0 : table.skill_actions.Keys()[0], 3, 4);
            }
        });
        battle.Play(1);
    }
    return engine::Concat(battle.Digest(), ' ', battle.Do([] {
        return engine::Concat(tolvi::FakeRandom::index(), ' ',
                              tolvi::LazyStateMachineGuidUtils::CurrentGuid());
    }));
}

// Whatever a table holds, battles go on, and are the same for all who play them, also for those who skip
// them.
TEST_F(TriggerGraphsUntrusted, NothingInATableBreaksABattle) {
    const engine::LogCapture log;
    for (uint32_t seed = 0; seed < 40; ++seed) {
        const TriggerConfigV2VO table = Rubbish(seed).Table();
        // The run at speed 1 is the measure for the run at skipping speed. Each run reads the
        // table anew and builds its own battle.
        const std::string first = PlayWith(table, 1);
        EXPECT_EQ(PlayWith(table, BattleUserDBManager::skipping_speed), first) << seed;
    }
}

TEST_F(TriggerGraphsUntrusted, CirclesEnd) {
    constexpr std::string_view print =
        R"("print": {"PrintNode": {"in_text": "text"}}, "text": {"TextLiteralNode": "on"},)";
    // "first" is the step entered after the print and "nodes" defines it with all it needs. The
    // circles are of several sorts: steps that lead back to themselves, loops up to 2147483647,
    // values computed from themselves, and a trigger that makes itself.
    struct {
        std::string_view first, nodes;
    } const cases[] = {
        {"a", R"("a": {"SequenceNode": {"out_list": ["a"]}})"},
        {"a", R"("a": {"SetIntNode": {"out_point": "b"}}, "b": {"SetIntNode": {"out_point": "a"}})"},
        {"a",
         R"("a": {"ForLoopNode": {"in_end_index": "many", "out_for_current": "a"}}, "many": {"IntLiteralNode": 2147483647})"},
        {"a", R"("a": {"ForLoopNode": {"in_end_index": "many"}}, "many": {"IntLiteralNode": 2147483647})"},
        {"a",
         R"("a": {"SwitchIntNode": {"in_swtich": "b"}}, "b": {"IntSumNodeViewModel": {"in_point_a": "b", "in_point_b": "b"}})"},
        {"a",
         R"("a": {"IFThenNode": {"in_condition": "b"}}, "b": {"BoolenAsNotViewModel": {"in_point": "b"}})"},
        // Starts itself again and again.
        {"a", R"("a": {"MakeTriggerNode": {"trigger_id": "one"}}, "one": {"IntLiteralNode": 1})"},
    };
    for (const auto& one : cases) {
        // For the first case this gives start, then both, then the list print, a. The print stands
        // before the circle, so its line is logged even if the run is cut off inside the circle.
        LoadPipeline(engine::Concat(R"("start": {"PlayerPassiveViewModel": {"out_point": "both"}},)", print,
                                    R"("both": {"SequenceNode": {"out_list": ["print", ")", one.first,
                                    R"("]}},)", one.nodes));
        const engine::LogCapture log;
        TestBattle battle;
        battle.Do([] { PlayerInGameManager::GetPlayer(1)->trigger_dispatch.AddTriggerRunTime(1, 1, 1); });
        battle.Play(1);
        // At least one and not exactly one, because the trigger that makes itself may print again.
        // Getting here at all is the other half of the test, as an endless circle would hang or
        // use up the stack.
        EXPECT_GE(log.Count(engine::LogLevel::Info, "print:on"), 1);
    }
}

}  // namespace
}  // namespace game
