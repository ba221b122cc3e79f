/*
 * Checks the condition that decides whether a player may place a hero. One fixture loads a trigger
 * graph that gives the answer and also changes the battle, so a preview, which must leave no
 * trace, can be told from a real run, which must leave one. Another test looks at the condition
 * that comes with one battle level. The last test asks for previews from a second thread and
 * compares the battle with one in which nobody asked.
 */
#include <atomic>
#include <gtest/gtest.h>
#include <thread>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "engine/core/deferred_free.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

class BattleCondition : public TriggerGraphs {
  protected:
    static void LoadCondition();
};
// Adds nothing but a suite name of its own, so the threaded test can be picked or left out with a
// gtest filter.
class BattleConditionThreads : public BattleCondition {};

using engine::Fixed;

constexpr int32_t near_hero = 600100, far_hero = 600200, unknown_hero = 9999;

// Only heroes who fight from near may be placed. It also draws a number and an id, takes gold and waits for
// an attack: none of that is a screen's business.
void BattleCondition::LoadCondition() {
    // Both branches write under key 109, 1 for yes and 0 for no, and both lead on to "more". The
    // gold, the random draw and the new id therefore come with either answer. "switch" is there to
    // pull "sum", which in turn pulls "random" and "id".
    LoadPipeline(R"(
        "ask": {"PlayerHeroBeforcOnGroundViewModel": {"out_point": "answer"}},
        "is near": {"ActionModeCompareNode": {"in_left": "ask.3", "in_right": "near"}},
        "near": {"ActionModeLiteralNode": 262144}, "key": {"IntLiteralNode": 109},
        "result": {"CustomFPLiteralNode": {"in_smid": "key"}},
        "answer": {"IFThenNode": {"in_condition": "is near", "out_result_true": "yes", "out_result_false": "no"}},
        "yes": {"SetFPNode": {"in_smid": "result.1", "def_value": 1, "out_point": "more"}},
        "no": {"SetFPNode": {"in_smid": "result.1", "def_value": 0, "out_point": "more"}},

        "more": {"SequenceNode": {"out_list": ["gold", "switch", "wait"]}},
        "one": {"FPLiteralNode": 1}, "gold": {"SetPlayerPropertyNode": {"in_source": "ask", "in_gold": "one"}},
        "switch": {"SwitchIntNode": {"in_swtich": "sum"}},
        "sum": {"IntSumNodeViewModel": {"in_point_a": "random", "in_point_b": "id"}},
        "random": {"IntRandomNodeViewModel": {"value_b": 100}}, "id": {"CreateNewSMIDNode": {}},
        "wait": {"ETHeroNormalAttackViewModel": {}})");
}

// Everything that the frames of all clients are compared by, and more.
std::string State() {
    // The three parts match the side effects of the graph: a draw moves the random index, a new id
    // moves the guid counter, and the gold is the player's own. Two equal strings mean that
    // nothing of this happened in between.
    const PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
    return engine::Concat(tolvi::FakeRandom::index(), ' ', tolvi::LazyStateMachineGuidUtils::CurrentGuid(),
                          ' ', player.gold().ToText());
}

TEST_F(BattleCondition, SaysWhoMayBePlaced) {
    LoadCondition();
    const engine::LogCapture log;
    TestBattle battle;
    battle.Do([] {
        PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        PlayerTriggerDispatch& triggers = player.trigger_dispatch;
        // Asks by a real run and reads the answer back from the storage whose id the run returns.
        // An id of -1, a missing value under 109 and a stored 0 all count as no.
        const auto may_place = [&](int32_t skin) {
            const int32_t answer =
                triggers.BattleConditionDoPipeline(skin, player.heroInBattleSMID.GetReadOnlyArray());
            Fixed value;
            return answer != -1 && triggers.TryGetMemoryStorage(answer, 109, value) && value == 1;
        };
        EXPECT_FALSE(triggers.PreviewBattleCondition(near_hero)) << "there is no condition to meet yet";
        triggers.BattleConditionInit(1);
        // Taken after BattleConditionInit, so that only the previews lie between this and the
        // comparison below.
        const std::string before = State();
        EXPECT_TRUE(triggers.PreviewBattleCondition(near_hero));
        EXPECT_FALSE(triggers.PreviewBattleCondition(far_hero));
        EXPECT_FALSE(triggers.PreviewBattleCondition(unknown_hero));
        EXPECT_EQ(State(), before);

        EXPECT_TRUE(may_place(near_hero));
        const std::string after = State();
        // Without this the equality after the previews would prove little, since a graph that
        // never had side effects would pass it too.
        EXPECT_NE(after, before);
        EXPECT_TRUE(may_place(near_hero));
        EXPECT_EQ(State(), after) << "the same question does not run it again";
        // The list of heroes in battle is part of the question, so one more entry makes it a new
        // one and the graph runs again for the same hero.
        player.heroInBattleSMID.Add(5);
        EXPECT_TRUE(may_place(near_hero));
        EXPECT_NE(State(), after);

        EXPECT_FALSE(may_place(far_hero));
        EXPECT_FALSE(may_place(unknown_hero));
    });
}

TEST(BattleConditions, TheWeeksLevelLeavesRedHeroesOut) {
    constexpr int32_t orange = 600100, blue = 600200, red = 600300, of_the_week = 13;
    // Level 3 is the control: there is no condition there and the red hero may be put, while on
    // level 13 both turn round.
    for (const int32_t level : {3, of_the_week}) {
        TestBattle battle({.mode = GameMode::gve, .battle_level = level});
        battle.Do([&] {
            PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
            EXPECT_EQ(player.HasHeroCondition(), level == of_the_week);
            for (const int32_t hero : {orange, blue}) EXPECT_TRUE(player.IsHeroCanPut(hero));
            EXPECT_EQ(player.IsHeroCanPut(red), level != of_the_week);
        });
    }
}

TEST_F(BattleConditionThreads, ScreensAskWhileTheBattleGoesOn) {
    LoadCondition();
    // Plays 100 frames and returns everything the runs are compared by. Without a screen the
    // thread still starts, but its loop ends at once, so the previews are the only difference.
    const auto play = [](bool with_screen) {
        TestBattle battle;
        battle.Do([] { PlayerInGameManager::GetPlayer(1)->trigger_dispatch.BattleConditionInit(1); });
        std::atomic<bool> done = false;
        std::thread screen([&] {
            while (with_screen && !done) {
                battle.Do([] {
                    const PlayerTriggerDispatch& triggers =
                        PlayerInGameManager::GetPlayer(1)->trigger_dispatch;
                    EXPECT_TRUE(triggers.PreviewBattleCondition(near_hero));
                    TriggerGameManager::Pipelines pipelines;
                    TriggerGameManager::Instance().GetPipelines(1, pipelines);
                    Fixed value;
                    TriggerGameManager::TryGetMemoryStorage(1, PlayerTriggerDispatch::BATTLE_CONDITION_SMID,
                                                            109, value);
                });
                engine::DeferredFree::Rest();
            }
        });
        for (int frame = 0; frame < 100; ++frame) {
            battle.Play(1);
            battle.Do([&] {
                PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
                // Adding the frame number makes each question differ from the last, so the
                // condition runs instead of repeating an answer. Even frames ask for the near
                // hero, odd ones for the far hero.
                player.heroInBattleSMID.Add(frame);
                player.trigger_dispatch.BattleConditionDoPipeline(frame % 2 ? far_hero : near_hero,
                                                                  player.heroInBattleSMID.GetReadOnlyArray());
                player.trigger_dispatch.DoHeroOnDoAttack(0, 1, 2);
            });
        }
        // The flag must be set before the join, or the loop would never end. The join must come
        // before the result is read and before the battle that the thread refers to is destroyed.
        done = true;
        screen.join();
        return engine::Concat(battle.Do(State), ' ', battle.Digest());
    };
    EXPECT_EQ(play(true), play(false));
}

}  // namespace
}  // namespace game
