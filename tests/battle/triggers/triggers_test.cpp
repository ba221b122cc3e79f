/*
 * Runs whole triggers in a small battle to show when they start, which events reach them, which
 * ids and random draws they take and how they end. Typically a test loads a graph, adds it through
 * a player's dispatcher, raises events by calling that dispatcher directly, and then looks at the
 * printed lines, at a listener or at the number of pipelines left at a source. A table has to be
 * loaded before a trigger is added from it. Work that belongs to a later tick shows only after
 * Play, so some tests check the log both before and after it.
 */
#include <gmock/gmock.h>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "base/make.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

class Triggers : public TriggerGraphs {};

using engine::Fixed;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;

// The player has to be in the battle already, since the result of the lookup is used unchecked.
// The tests call this from inside Do or from an action queued for a frame.
PlayerTriggerDispatch& Player(int32_t session_id = 1) {
    return PlayerInGameManager::GetPlayer(session_id)->trigger_dispatch;
}

// Early in that frame, as commands are.
void InFrame(TestBattle& battle, int32_t frame, const std::function<void()>& call) {
    battle.Do([&] { DelayFrameManager::Instance().AddAction(frame, call); });
}

// Counts the pipelines of all players, since the manager is shared between them. A point with
// nothing left counts as 0, so the result of GetPipelines isn't needed.
size_t PipelinesAt(int32_t point) {
    TriggerGameManager::Pipelines pipelines;
    TriggerGameManager::Instance().GetPipelines(point, pipelines);
    return pipelines.size();
}

// Each attack adds one to "hits" by way of "hits.1", which names the variable where "hits" gives
// its value. At 3 the count goes back to 0 before the buff is asked for. As the comparison is "at
// least", leaving out that reset would bring a buff with every attack from the third on.
TEST_F(Triggers, EveryThirdAttackOfTheHeroAsksForABuff) {
    // The sample hero's trigger, with dizziness in place of attack: the statistics hear of that at once.
    LoadTriggers(R"({"triggers": {"501": {"pipelines": {"p": {"nodes": {
        "attack": {"HeroNormalAttackViewModel": {"out_point": "count"}},
        "hits": {"CustomIntLiteralNode": {"value": 0}},
        "one more": {"IntSumNodeViewModel": {"in_point_a": "hits", "value_b": 1}},
        "count": {"SetIntNode": {"in_smid": "hits.1", "in_value": "one more", "out_point": "if third"}},
        "is third": {"IntCompareNode": {"in_left": "hits", "symbol": 1, "def_b": 3}},
        "if third": {"IFThenNode": {"in_condition": "is third", "out_result_true": "restart"}},
        "restart": {"SetIntNode": {"in_smid": "hits.1", "def_value": 0, "out_point": "strengthen"}},
        "buff": {"BuffTypeLiteralNode": 18}, "three seconds": {"IntLiteralNode": 90},
        "strengthen": {"AddBuffNode": {"in_attacker_id": "attack", "in_target_id": "attack",
                                       "in_buff_type": "buff", "in_duration": "three seconds"}}
    }}}}}})");
    // Declared before the battle and so destroyed after it, as the listener below keeps a
    // reference to it.
    std::vector<std::pair<int32_t, int32_t>> buffs;
    TestBattle battle;
    battle.Do([&] {
        EVENT_DEFINE::STATISTICS_ADD_DIZZY_BUFF.Listen(engine::Callback<void(int32_t, int32_t)>(
            [&](int32_t source, int32_t frames) { buffs.emplace_back(source, frames); }));
        constexpr int32_t hero = 1000, other = 2000;
        Player().MakeHeroBornBuffPipeline(501, hero);
        for (int attack = 1; attack <= 7; ++attack) {
            Player().DoHeroOnDoAttack(hero, 10, 5);
            // Attacks of another hero must not move the count. If they did, the hero's second
            // attack would be the third in all and bring a buff too early.
            Player().DoHeroOnDoAttack(other, 10, 5);
            // Whole division: 0, 0, 1, 1, 1, 2, 2 over the seven attacks.
            EXPECT_EQ(buffs.size(), static_cast<size_t>(attack / 3));
        }
        EXPECT_THAT(buffs, ElementsAre(Pair(hero, 90), Pair(hero, 90)));
        // It goes with its hero.
        TriggerGameManager::Instance().RemoveSourceDB(hero);
        // The count stood at 1 after seven attacks, so a trigger still alive would give a third
        // buff on the second of these.
        for (int attack = 1; attack <= 3; ++attack) Player().DoHeroOnDoAttack(hero, 10, 5);
        EXPECT_EQ(buffs.size(), 2u);
    });
}

// Trigger 2 arrives in frame 10 with 90 frames to live, so it is there after 99 frames and gone
// after 100. Trigger 1 arrives in frame 47, prints at once and then every 30 frames: 47, 77, 107.
// Its next turn, 137, lies beyond the 130 frames played.
TEST_F(Triggers, RunOnTimeAndForALimitedTime) {
    LoadTriggers(R"({"triggers": {
        "1": {"pipelines": {"p": {"nodes": {
            "start": {"HeroTimerViewModel": {"out_point": "print"}}, "print": {"PrintNode": {"in_text": "text"}},
            "text": {"IntAsStringViewModel": {"in_point": "now"}}, "now": {"CurrentFrameNode": {}}}}}},
        "2": {"pipelines": {"p": {"nodes": {
            "start": {"HeroNormalAttackViewModel": {"in_duration": "time"}}, "time": {"IntLiteralNode": 90}}}}}
    }})");
    TestBattle battle;
    const engine::LogCapture log;
    InFrame(battle, 10, [] { Player().AddTriggerRunTime(500, 500, 2); });
    InFrame(battle, 47, [] { Player().AddTriggerRunTime(600, 600, 1); });
    battle.Play(99);
    EXPECT_EQ(battle.Do([] { return PipelinesAt(500); }), 1u);
    battle.Play(1);
    EXPECT_EQ(battle.Do([] { return PipelinesAt(500); }), 0u);
    battle.Play(30);
    EXPECT_EQ(Printed(log), "47 77 107");
}

TEST_F(Triggers, DrawIdsInTheirOrder) {
    // Of three pipelines the first one runs before the others begin, and draws an id.
    LoadTriggers(R"({"triggers": {
        "1": {"pipelines": {
            "a": {"nodes": {
                "start": {"HeroPassiveViewModel": {"out_point": "print"}}, "print": {"PrintNode": {"in_text": "text"}},
                "text": {"IntAsStringViewModel": {"in_point": "id"}}, "id": {"CreateNewSMIDNode": {}}}},
            "b": {"nodes": {"start": {"HeroNormalAttackViewModel": {}}}},
            "c": {"nodes": {"start": {"HeroTimerViewModel": {}}}}}},
        "2": {"pipelines": {"a": {"nodes": {"start": {"SkillEditorViewModel": {}}}}}}
    }})");
    TestBattle battle;
    const engine::LogCapture log;
    battle.Do([] {
        using Ids = tolvi::LazyStateMachineGuidUtils;
        // If this is 100, the trigger gets 101, pipeline "a" 102, the id that it prints 103, and
        // only then "b" 104 and "c" 105. Beginning all three before running the first would make
        // the printed id 105 and pipeline "b" 103.
        const int32_t before = Ids::CurrentGuid();
        EXPECT_EQ(Player().AddTriggerRunTime(1, 1, 1), before + 1);
        EXPECT_EQ(Ids::CurrentGuid(), before + 5);
        TriggerGameManager::Pipelines pipelines;
        ASSERT_TRUE(TriggerGameManager::Instance().GetPipelines(1, pipelines));
        ASSERT_EQ(pipelines.size(), 3u);
        EXPECT_EQ(pipelines[1]->SMID, before + 4);

        // Those that only run when they are called take no id, and unknown triggers none at all.
        EXPECT_EQ(Player().AddTriggerRunTime(1, 1, 2), before + 6);
        EXPECT_EQ(Player().AddTriggerRunTime(1, 1, 3), -1);
        EXPECT_EQ(Player().AddTriggerRunTime(1, 1, -1), -1);
        EXPECT_EQ(Player().MakeHykesPipeline(0, 1), -1);
        EXPECT_EQ(Ids::CurrentGuid(), before + 6);
    });
    // The one line is the print of pipeline "a". Unknown triggers are passed over without a
    // message.
    EXPECT_EQ(log.Lines().size(), 1u);
}

// Waits for the next attack of the target, again and again: each attack prints a number more.
constexpr std::string_view waiting = R"(
    "start": {"HeroNormalAttackViewModel": {"out_point": "wait"}},
    "wait": {"ETHeroNormalAttackViewModel": {"in_event_source": "start", "out_point": "print"}},
    "print": {"PrintNode": {"in_text": "text"}}, "text": {"TextLiteralNode": "again"})";

// For one player: the first attack starts a wait, which does not hear the attack that started it.
// The second attack makes that wait print and starts another one. So there is one "again" for each
// player, and the hero has the item's pipeline and two waits, 3 for each player and 6 in all.
TEST_F(Triggers, EndWithTheirSourceAndSoDoThoseThatTheyStarted) {
    LoadPipeline(waiting);
    TestBattle battle({.players = 2});
    const engine::LogCapture log;
    battle.Do([] {
        constexpr int32_t item = 300, hero = 400;
        for (const int32_t player : {1, 2}) {
            Player(player).MakeLoadEquipmentPipeline(1, item, hero);
            Player(player).DoHeroOnDoAttack(hero, 1, 5);
            Player(player).DoHeroOnDoAttack(hero, 1, 5);
        }
        // Of each player the item's own pipeline and, from that to the hero, one for each attack.
        EXPECT_EQ(PipelinesAt(item), 2u);
        EXPECT_EQ(PipelinesAt(hero), 6u);
        // The waits listen at the hero but came from the item's pipelines, so they have to go with
        // the item. One call covers both players.
        TriggerGameManager::Instance().RemoveSourceDB(item);
        EXPECT_EQ(PipelinesAt(hero), 0u);
        for (const int32_t player : {1, 2}) Player(player).DoHeroOnDoAttack(hero, 1, 5);
    });
    EXPECT_EQ(Printed(log), "again again");

    battle.Do([] {
        // One of two that were started with the same trigger.
        const int32_t first = Player().AddTriggerRunTime(7, 7, 1);
        Player().AddTriggerRunTime(7, 7, 1);
        Player().RemoveTriggerRunTime(first, 1);
        // The second removal finds nothing under that id any more. It must not take the twin
        // instead, although source, hero and trigger are the same.
        Player().RemoveTriggerRunTime(first, 1);
        EXPECT_EQ(PipelinesAt(7), 1u);
    });
}

// The first of the three pipelines removes everything at hero 400, itself included, while the
// attack is still being handed round. It still finishes its own graph, which gives the second
// "once". The two behind it don't start, and the second attack finds nobody. If all three had run
// on the first attack, there would be six prints.
TEST_F(Triggers, MayEndThemselvesAndOthersWhileTheyRun) {
    LoadPipeline(R"(
        "start": {"HeroNormalAttackViewModel": {"out_point": "print"}},
        "print": {"PrintNode": {"in_text": "text", "out_point": "end"}}, "text": {"TextLiteralNode": "once"},
        "end": {"CleanEXTriggerNode": {"in_source": "start", "out_point": "still here"}},
        "still here": {"PrintNode": {"in_text": "text"}})");
    TestBattle battle;
    const engine::LogCapture log;
    battle.Do([] {
        for (int i = 0; i < 3; ++i) Player().MakeHeroBornBuffPipeline(1, 400);
        Player().DoHeroOnDoAttack(400, 1, 5);
        Player().DoHeroOnDoAttack(400, 1, 5);
    });
    EXPECT_EQ(Printed(log), "once once");
}

// Buffs are given late in the tick, and a passive trigger may be replaced before.
TEST_F(Triggers, ThatAreReplacedAtOnceGiveTheirBuffsOnce) {
    // These differ so that the trigger can be removed by its source while the buff is looked up on
    // the hero. The graph repeats both as literals and has to change with them.
    constexpr int32_t source = 500, hero = 400;
    for (const std::string_view event :
         {"HeroPassiveViewModel", "EnemyPassiveViewModel", "PlayerPassiveViewModel"}) {
        // Goes in after the last input of AddBuffNode. With the first form the graph stops there;
        // the second leads on to "end", which removes the very trigger that is running. The "end"
        // node is in both graphs but unreached in the first.
        for (const std::string_view next : {"", R"(, "out_point": "end")"}) {
            LoadPipeline(engine::Concat(R"("start": {")", event, R"(": {"out_point": "strengthen"}},
                "hero": {"IntLiteralNode": 400}, "attack": {"BuffTypeLiteralNode": 0}, "ten": {"FPLiteralNode": 10},
                "strengthen": {"AddBuffNode": {"in_attacker_id": "hero", "in_target_id": "hero",
                                               "in_buff_type": "attack", "in_buff_value": "ten")",
                                        next, R"(}},
                "end": {"CleanEXTriggerNode": {"in_source": "source"}}, "source": {"IntLiteralNode": 500})"));
            const bool ends_itself = !next.empty();
            TestBattle battle;
            battle.Do([&] {
                Player().AddTriggerRunTime(source, hero, 1);
                if (ends_itself) return;
                TriggerGameManager::Instance().RemoveSourceDB(source);
                Player().AddTriggerRunTime(source, hero, 1);
            });
            // Long enough for an enemy's passive trigger, which begins only in the next tick, and
            // for its buff to be given after that.
            battle.Play(2);
            battle.Do([&] {
                Fixed value;
                BuffManagerV2::Instance().GetBuffValue(hero, TriggerBuffType::add_attack, value);
                // 20 would mean that the replaced trigger had given its buff as well, and 0 that a
                // trigger which ends itself loses the buff it has already asked for.
                EXPECT_EQ(value, 10) << event << next;
                EXPECT_EQ(PipelinesAt(source), ends_itself ? 0u : 1u);
            });
        }
    }
}

TEST_F(Triggers, OfEnemiesBeginInTheNextTickEvenWhenTheEnemyHasGone) {
    LoadPipeline(R"(
        "start": {"EnemyPassiveViewModel": {"out_point": "print"}}, "print": {"PrintNode": {"in_text": "text"}},
        "text": {"IntAsStringViewModel": {"in_point": "start"}})");
    TestBattle battle;
    const engine::LogCapture log;
    battle.Do([] {
        Player().MakeEnemyAddPipeline(1, 70);
        Player().MakeEnemyAddPipeline(1, 80);
        // Removes the trigger in the tick in which it was added, before its graph has begun. It
        // runs all the same and still knows its enemy's id.
        TriggerGameManager::Instance().RemoveSourceDB(70);
    });
    EXPECT_EQ(Printed(log), "");
    battle.Play(2);
    EXPECT_EQ(Printed(log), "70 80");
}

TEST_F(Triggers, HearTheEventsOfTheirUnit) {
    struct {
        std::string_view event;  // with what it may ask for
        // The last argument of AddTriggerRunTime, which narrows what is heard: 50 keeps to unit
        // 50. With -1 kills of any unit are heard but attacks on enemies not at all. A wave has no
        // unit and is heard in any case. For deaths it is "args" that widens the circle: with [1],
        // unit 60 is heard although the key is 50.
        int32_t key;
        int heard_of_unit, heard_of_others;
    } const cases[] = {
        {R"({"HeroKillEnemyViewModel": {"out_point": "p"}})", 50, 1, 0},
        {R"({"HeroKillEnemyViewModel": {"out_point": "p"}})", -1, 1, 1},
        {R"({"EnemyDeadViewModel": {"out_point": "p"}})", 50, 1, 0},
        {R"({"EnemyDeadViewModel": {"args": [1], "out_point": "p"}})", 50, 1, 1},
        {R"({"EnemyUnderAttackViewModel": {"out_point": "p"}})", 50, 1, 0},
        {R"({"EnemyUnderAttackViewModel": {"out_point": "p"}})", -1, 0, 0},
        {R"({"BattleWaveViewModel": {"out_point": "p"}})", 50, 1, 1},
    };
    for (const auto& one : cases) {
        LoadPipeline(engine::Concat(R"("e": )", one.event, R"(, "p": {"PrintNode": {"in_text": "t"}},
                                    "t": {"TextLiteralNode": "!"})"));
        TestBattle battle;
        // Raises all four events for one unit although the graph listens for one kind, so more
        // than one print would mean that an event had reached the wrong kind of start node. The
        // capture is new for each call, which keeps the two units' counts apart.
        const auto heard_of = [&](int32_t unit) {
            const engine::LogCapture log;
            battle.Do([&] {
                Player().DoHeroOnKillEnemy(unit, 0, 3);
                Player().DoTriggerEnemyDead(3, unit, 0, 0, 0);
                Player().DoEnemyHurt(3, unit, 10, 0);
                Player().DoPlayerOnWave(2);
            });
            return log.Count(engine::LogLevel::Info, "print:");
        };
        battle.Do([&] { Player().AddTriggerRunTime(50, 50, 1, one.key); });
        EXPECT_EQ(heard_of(50), one.heard_of_unit) << one.event << one.key;
        EXPECT_EQ(heard_of(60), one.heard_of_others) << one.event << one.key;
    }
}

// The item is put on first and taken off second, yet "off" is printed first: taking off is told at
// once, putting on a frame later. "start.3" says which of the two it was, true for putting on.
TEST_F(Triggers, HearOfEquipmentPutOnInTheNextFrame) {
    LoadPipeline(R"(
        "start": {"EquipItemViewModel": {"out_point": "if"}},
        "if": {"IFThenNode": {"in_condition": "start.3", "out_result_true": "on", "out_result_false": "off"}},
        "on": {"PrintNode": {"in_text": "on text"}}, "on text": {"TextLiteralNode": "on"},
        "off": {"PrintNode": {"in_text": "off text"}}, "off text": {"TextLiteralNode": "off"})");
    TestBattle battle;
    const engine::LogCapture log;
    battle.Do([] {
        Player().MakeHeroBornBuffPipeline(1, 400);
        Player().DoHeroOnHeroEquipmentItem(400, 1, 2, 3);
        Player().DoHeroOnHeroUnEquipmentItem(400, 1, 2, 3);
    });
    EXPECT_EQ(Printed(log), "off");
    battle.Play(1);
    EXPECT_EQ(Printed(log), "off on");
}

// Nodes with nothing to work on differ. A loop without a list goes straight to its end, while a
// filter without a list, a string switch without a text and a MakeTriggerNode without an id stop
// the pipeline. An id that is given but not in the table, such as 2, lets the pipeline go on, with
// 0 as the new trigger.
TEST_F(Triggers, GoThroughTheirGraphs) {
    // Shared by all cases. "text" reads "x", so each case brings a node of that name, also where
    // nothing prints it.
    const std::string print =
        R"("print": {"PrintNode": {"in_text": "text"}}, "text": {"IntAsStringViewModel": {"in_point": "x"}},
        "end": {"PrintNode": {"in_text": "done"}}, "done": {"TextLiteralNode": "end"},)";
    // In the loop cases "for.2" is the number of the round and "for.1" stops the loop. Stopping
    // lifts the number to 2147483647, which the second print of the body shows and after which no
    // round can follow. A loop from 3 to a missing end, taken as 0, has no round at all: only
    // out_for_end prints, and the number is 0 rather than 3.
    struct {
        std::string_view first, nodes, printed;
    } const cases[] = {
        {"for",
         R"("for": {"ForLoopNode": {"in_end_index": "three", "out_for_current": "print", "out_for_end": "end"}},
                   "three": {"IntLiteralNode": 3}, "x": {"SMIDAsIntViewModel": {"in_point": "for.2"}})",
         "0 1 2 end"},
        // The body stops its own loop; that round is the last one.
        {"for",
         R"("for": {"ForLoopNode": {"in_end_index": "three", "out_for_current": "body", "out_for_end": "end"}},
                   "body": {"SequenceNode": {"out_list": ["print", "for.1", "print"]}},
                   "three": {"IntLiteralNode": 3}, "x": {"SMIDAsIntViewModel": {"in_point": "for.2"}})",
         "0 2147483647 end"},
        {"for",
         R"("for": {"ForLoopNode": {"in_start_index": "three", "out_for_current": "print", "out_for_end": "print"}},
                   "three": {"IntLiteralNode": 3}, "x": {"SMIDAsIntViewModel": {"in_point": "for.2"}})",
         "0"},
        // No list at all.
        {"each", R"("each": {"IntListForEachLoopNode": {"out_for_current": "print", "out_for_end": "end"}},
                    "x": {"IntLiteralNode": 3})",
         "end"},
        {"filter", R"("filter": {"IntListFilterNode": {"out_point": "end"}}, "x": {"IntLiteralNode": 3})",
         ""},
        // The player's heroes, those above 6.
        {"filter",
         R"("me": {"CurrentPlayerSMIDNode": {}}, "player": {"PlayerPropertyNodeViewModel": {"in_p": "me"}},
                      "filter": {"HeroListFilterNode": {"in_sources": "player.3", "in_condition": "big", "out_point": "each"}},
                      "big": {"IntCompareNode": {"in_left": "filter.1", "def_b": 6}},
                      "each": {"HeroListForEachLoopNode": {"in_source": "filter.2", "out_for_current": "print", "out_for_end": "end"}},
                      "x": {"SMIDAsIntViewModel": {"in_point": "each.2"}})",
         "7 9 end"},
        {"which",
         R"("which": {"SwitchIntNode": {"in_swtich": "x", "out_switch": {"3": "print"}, "out_default": "end"}},
                     "x": {"IntLiteralNode": 3})",
         "3"},
        {"which",
         R"("which": {"SwitchIntNode": {"in_swtich": "x", "out_switch": {"4": "print"}, "out_default": "end"}},
                     "x": {"IntLiteralNode": 3})",
         "end"},
        // Without a text there is no default either.
        {"which", R"("which": {"SwitchStringNode": {"out_default": "end"}}, "x": {"IntLiteralNode": 3})", ""},
        {"which",
         R"("which": {"SwitchStringNode": {"in_swtich": "text", "out_switch": {"3": "end"}}}, "x": {"IntLiteralNode": 3})",
         "end"},
        // A variable of unit 3 is also written down.
        {"set", R"("set": {"SetIntNode": {"in_smid": "variable.1", "def_value": 5, "out_point": "print"}},
                   "variable": {"CustomIntLiteralNode": {"in_smid": "three", "value": 1}}, "three": {"IntLiteralNode": 3},
                   "x": {"SMIDAsIntViewModel": {"in_point": "variable"}})",
         "5"},
        // No trigger: the end.
        {"make", R"("make": {"MakeTriggerNode": {"out_point": "end"}}, "x": {"IntLiteralNode": 3})", ""},
        {"make",
         R"("make": {"MakeTriggerNode": {"trigger_id": "two", "out_point": "print"}}, "two": {"IntLiteralNode": 2},
                    "x": {"SMIDAsIntViewModel": {"in_point": "make.1"}})",
         "0"},
    };
    TestBattle battle;
    battle.Do([] {
        // Added once, as all cases share the battle. The hero filter keeps 7 and 9 and drops 5.
        for (const int32_t hero : {5, 7, 9}) PlayerInGameManager::GetPlayer(1)->heroInBattleSMID.Add(hero);
    });
    for (const auto& one : cases) {
        LoadPipeline(engine::Concat(R"("start": {"HeroPassiveViewModel": {"out_point": ")", one.first,
                                    R"("}},)", print, one.nodes));
        const engine::LogCapture log;
        battle.Do([&] {
            const int32_t trigger = Player().AddTriggerRunTime(1, 1, 1);
            Fixed written;
            // Storage is asked for by trigger and unit, 3 being the unit that "variable" names. In
            // the other cases nothing is found and the value stays 0.
            EXPECT_EQ(TriggerGameManager::TryGetMemoryStorage(1, trigger, 3, written), one.first == "set");
            EXPECT_EQ(written, one.first == "set" ? 5 : 0);
        });
        EXPECT_EQ(Printed(log), one.printed) << one.nodes;
    }
}

TEST_F(Triggers, SetWhatAPlayerHas) {
    LoadPipeline(R"(
        "start": {"PlayerPopulationEXPViewModel": {"out_point": "set"}},
        "gold": {"IntAsFPViewModel": {"in_point": "start.1"}},
        "soul": {"FPSumNodeViewModel": {"in_point_a": "gold", "value_b": 0.5}},
        "set": {"SetPlayerPropertyNode": {"in_source": "start", "in_gold": "gold", "in_soul": "soul"}})");
    std::vector<std::pair<int32_t, Fixed>> extra;
    TestBattle battle;
    battle.Do([&] {
        EVENT_DEFINE::STATISTICS_EXTRA_ADD_GOLD.Listen(engine::Callback<void(int32_t, Fixed)>(
            [&](int32_t player, Fixed gold) { extra.emplace_back(player, gold); }));
        PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        player.SetGold(100);
        player.SetSoul(100);
        Player().AddTriggerRunTime(1, 1, 1);
        // The first number becomes the gold, and the souls are that plus 0.5. So a 0 leaves the
        // gold at 100, while 0.5 souls are cut to 0.
        Player().DoPlayerPopulationExpChanged(0, 0);  // gold is never taken away entirely
        EXPECT_EQ(player.gold(), 100);
        EXPECT_EQ(player.soul(), 0) << "souls are whole";
        Player().DoPlayerPopulationExpChanged(150, 0);
        EXPECT_EQ(player.gold(), 150);
    });
    // From 100 to 150 is a gain of 50. The first event changed no gold and so left no entry.
    EXPECT_THAT(extra, ElementsAre(Pair(1, Fixed(50))));
}

// Those that wait for an event find empty variables when the player's next action has begun.
TEST_F(Triggers, SkillActionsOfAPlayerShareTheirVariables) {
    LoadTriggers(R"({"skill_actions": {
        "1": {"nodes": {
            "cast": {"SkillEditorViewModel": {"out_point": "set"}},
            "set": {"SetIntNode": {"in_smid": "variable.1", "def_value": 5, "out_point": "wait"}},
            "variable": {"CustomIntLiteralNode": {"value": 1}},
            "wait": {"ETHeroNormalAttackViewModel": {"in_event_source": "cast", "in_caster_id": "cast",
                                                     "out_point": "print"}},
            "print": {"PrintNode": {"in_text": "text"}}, "text": {"IntAsStringViewModel": {"in_point": "variable"}}}},
        "2": {"nodes": {"cast": {"SkillEditorViewModel": {}}}}}})");
    TestBattle battle({.players = 2});
    const engine::LogCapture log;
    battle.Do([] {
        constexpr int32_t hero = 400, enemy = 5;
        Player().SkillEditorDoPipeline(1, hero, enemy);
        // An action of player 2 must leave player 1's variables alone, so the attack after it
        // still prints 5.
        Player(2).SkillEditorDoPipeline(2, hero, enemy);
        Player().DoHeroOnDoAttack(hero, 1, enemy);
        // Begins player 1's next action, which empties the variables. The wait from action 1 is
        // still there, and on the next attack it prints the starting value 1 instead of 5.
        Player().SkillEditorDoPipeline(2, hero, enemy);
        Player().DoHeroOnDoAttack(hero, 1, enemy);
    });
    EXPECT_EQ(Printed(log), "5 1");
}

TEST_F(Triggers, SkillsHitWithWhatTheHeroHas) {
    TestBattle battle;
    battle.Do([] {
        constexpr int32_t hero = 1000, enemy = 2000;
        AttackCommondSystem& attacks = AttackCommondSystem::Instance();
        // The draws tell whether a hit was worked out, since a hit takes one for its critical
        // chance. A call that leaves the index alone has hit nobody.
        const int32_t draws = tolvi::FakeRandom::index();
        Player().SkillEditorDoPipeline(9001, hero, enemy);
        EXPECT_EQ(tolvi::FakeRandom::index(), draws) << "without the hero nobody hits";

        BasicHeroManager::Instance().RegisterSM(tolvi::Make<BasicHero>(hero));
        Player().SkillEditorDoPipeline(9001, hero, -1);
        EXPECT_EQ(tolvi::FakeRandom::index(), draws);
        Player().SkillEditorDoPipeline(9001, hero, enemy);
        EXPECT_EQ(tolvi::FakeRandom::index(), draws + 1) << "for a critical hit";
        // Index 0 has to be the hit of the third call. If the second call had left a command, the
        // target found here would be -1.
        const AttackCommond& hit = attacks.GetAttackCommond(0);
        EXPECT_EQ(hit.hero_smid, hero);
        EXPECT_EQ(hit.target_smid, enemy);
        EXPECT_EQ(hit.type() | hit.action_type(),
                  AttackCommondUtils::TYPE::PHYSIC | AttackCommondUtils::ACTION_TYPE::SKILL);
        EXPECT_EQ(hit.attacker_session_id, 1);
    });
}

// The time of the effect is random, and it has to be drawn even when the effect isn't shown.
// Leaving the draw out would shift the numbers that later draws get, and the battle would take
// another course.
TEST_F(Triggers, AreTheSameWhetherAnythingIsShownOrNot) {
    LoadPipeline(R"(
        "start": {"HeroTimerViewModel": {"out_point": "freeze"}}, "frames": {"IntLiteralNode": 50},
        "freeze": {"AddHeroAbnormalNode": {"in_hero_target_smid": "start", "in_frame": "frames", "out_point": "shine"}},
        "shine": {"AddEffectToEnemyNode": {"in_enemy_smid": "start", "in_time": "random"}},
        "random": {"IntRandomNodeViewModel": {"value_b": 100}})");
    // Each run has a battle of its own. Comparing the draws relies on every new TestBattle
    // starting them from the same place.
    const auto play = [](Fixed speed) {
        TestBattle battle({.game_speed = speed});
        battle.Do([] {
            BasicHeroManager::Instance().RegisterSM(tolvi::Make<BasicHero>(1000));
            Player().AddTriggerRunTime(1000, 1000, 1);
        });
        std::vector<std::string> states;
        for (int frame = 0; frame < 100; ++frame) {
            battle.Play(1);
            const int32_t draws = battle.Do([] { return tolvi::FakeRandom::index(); });
            // One state for each frame, so that a failure shows where the two runs part. The draws
            // are added to the digest because one draw too many may not change the battle at once.
            states.push_back(engine::Concat(battle.Digest(), " after ", draws, " draws"));
        }
        return states;
    };
    EXPECT_EQ(play(1), play(BattleUserDBManager::skipping_speed));
}

}  // namespace
}  // namespace game
