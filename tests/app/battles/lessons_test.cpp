/*
 * Raises the events a tutorial raises and checks what Lessons makes of them: heroes, shops and
 * enemies in a battle, steps reported to the server, a level saved as finished, and gates opened
 * again. Lessons listens for as long as it lives, so the tests decide by its lifetime when it
 * acts. Where the server is concerned, a TestNet takes its place and counts the messages, and it
 * has to be taken out again before the test ends.
 */
#include "app/battles/lessons.h"

#include <gtest/gtest.h>
#include <optional>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "config/records/tutorial.h"
#include "engine/core/main_thread.h"
#include "net/messages/account.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

TEST(Lessons, StepsActInTheBattle) {
    const PrologueTables tables{};
    const TestTable<GveBattleConfigManager, GveBattleConfigVO> level{"gve_battle_config", R"({
        "level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "gold": 100, "battle_condition_id": -1,
            "population_shop": [{"exp": 99999999, "population_up": 9, "hero_step": [0, 100, 0, 0]}]}}})"};
    // The events carry only keys into this table. makeenemy_1 leads to "three" under
    // tutorial_enemy, which asks for 3 of e1 at an interval of 10. An is_player of 1 stands for
    // the companion, who is player 2 here.
    const TestTable<TutorialBaseConfigManager, TutorialBaseConfigVO> steps{"tutorial_base_config", R"({
        "makehero": {"makehero_1": {"hero_id": 600100, "ditai_index": 1, "is_player": 1}},
        "makeshop": {"makeshop_1": {"hero_id": [600200], "is_player": 1}, "makeshop_2": {"hero_id": [600100], "is_refresh": 1}},
        "makeenemy": {"makeenemy_1": {"enemy_id": "three", "is_chanllenge": -1, "is_tips": -1}},
        "tutorial_enemy": {"three": {"enemy_id": "e1", "wave": 1, "count": 3, "interval": 10}}})"};
    const auto heroes = [](int32_t player) {
        return PlayerInGameManager::GetPlayer(player)->heroInBattleSMID.Count();
    };
    TestBattle battle({.mode = GameMode::tutorial, .players = 2});
    battle.Play(1);
    // Kept outside so that it lives through both stretches of play, but made and ended inside
    // battle.Do, where the battle's own state is at hand.
    std::optional<Lessons> lessons;
    battle.Do([&] {
        lessons.emplace();
        EVENT_DEFINE::TUTORIAL_MAKE_HERO.Raise("makehero_1");  // for the companion
        // The table has no such key, so the counts below must show one hero and not two.
        EVENT_DEFINE::TUTORIAL_MAKE_HERO.Raise("makehero_99");
        EXPECT_EQ(heroes(1), 0);
        EXPECT_EQ(heroes(2), 1);
        EVENT_DEFINE::TUTORIAL_MAKE_SHOP.Raise("makeshop_1");
        EVENT_DEFINE::TUTORIAL_MAKE_SHOP.Raise("makeshop_2");  // draws, which is the player's to do
        EXPECT_EQ(PlayerInGameManager::GetPlayer(2)->hero_shop[0].hero_skin_id, 600200);
        EXPECT_TRUE(PlayerInGameManager::GetPlayer(1)->hero_shop[0].IsEmpty());
        EVENT_DEFINE::TUTORIAL_MAKE_ENEMY.Raise("makeenemy_1");
    });
    battle.Play(100);
    battle.Do([&] {
        EXPECT_GT(GVESoldierSystem::Instance().GetAllSoilder().Count(), 0);
        // This event needs no key, so the text is empty.
        EVENT_DEFINE::TUTORIAL_KILL_ALL_ENEMY.Raise("");
    });
    battle.Play(100);
    battle.Do([&] {
        EXPECT_EQ(GVESoldierSystem::Instance().GetAllSoilder().Count(), 0);
        lessons.reset();
    });
}

// When the tutorial says so, and once.
TEST(Lessons, TheServerHearsOfTheirSteps) {
    TestNet net;
    // The clock stands at 0, so nothing here depends on the time of day.
    Server::ReplaceForTest(&net, [] { return int64_t{0}; });
    const Lessons lessons;
    const std::vector<C2S_TutorialStep> first = {{.type = 4, .step = 1}}, second = {{.type = 4, .step = 2}};
    // With false the steps are only collected; with true all that were collected go out in one
    // message, here 1 + 1 = 2 steps.
    EVENT_DEFINE::TUTORIAL_RECORD.Raise(first, false);
    EXPECT_EQ(net.Count(C2S_MESSAGE_TYPE::RECORD_TUTORIAL_STEP), 0);
    EVENT_DEFINE::TUTORIAL_RECORD.Raise(second, true);
    // The list was emptied by the sending before, so there is nothing to send and the count stays
    // at 1.
    EVENT_DEFINE::TUTORIAL_RECORD.Raise({}, true);
    EXPECT_EQ(net.Count(C2S_MESSAGE_TYPE::RECORD_TUTORIAL_STEP), 1);
    EXPECT_EQ(net.Last<C2S_TutorialSteps>(C2S_MESSAGE_TYPE::RECORD_TUTORIAL_STEP).list.size(), 2U);
    // net is a local, so the server must let go of it before it is gone.
    Server::ReplaceForTest(nullptr, nullptr);
}

// The level that teaches is saved as finished, and may have no result.
TEST(Lessons, TheLastOneEndsTheLevel) {
    // A result is missing only where openbase is -1 and the level is 1. For saving, is_save is not
    // enough: the last two rows have it at the level's index and still expect no message.
    const struct {
        const char* config;
        int32_t level;
        bool has_result, is_saved;
    } cases[] = {
        {R"({"openbase": 1, "level": [{}, {"is_save": 4}]})", 1, true, true},
        {R"({"openbase": -1, "level": [{}, {"is_save": 4}]})", 1, false, true},
        {R"({"openbase": -1, "level": [{}, {}]})", 1, false, false},
        {R"({"openbase": -1, "level": [{}, {"is_save": 4}, {"is_save": 4}]})", 2, true, false},
        {R"({"level": [{"is_save": 4}, {"is_save": 4}]})", 1, true, false},
    };
    TestNet net;
    Server::ReplaceForTest(&net, [] { return int64_t{0}; });
    Store<UserCurrentDBVO>().session_id = 812;
    int sent = 0;
    for (const auto& [config, level, has_result, is_saved] : cases) {
        SCOPED_TRACE(config);
        const TestTable<TutorialBattleConfigManager, TutorialBattleConfigVO> table{"tutorial_battle_config",
                                                                                   config};
        // The table is replaced for each case and read in this call, so the answer follows the
        // row's own config.
        EXPECT_EQ(Lessons::FinishLevel(level), has_result);
        // What was posted to the main thread runs only when it is pumped, so the count is taken
        // afterwards.
        engine::MainThread::Pump();
        sent += is_saved ? 1 : 0;
        // The net is the same for all rows, so the count runs on: 1, 2 and then 2 to the end.
        EXPECT_EQ(net.Count(C2S_MESSAGE_TYPE::UPDATE_TUTORIAL), sent);
    }
    Server::ReplaceForTest(nullptr, nullptr);
}

// What it has kept the player from he may do again, also when he leaves in the middle.
TEST(Lessons, AllGatesAreOpenAfterwards) {
    // Closes both gates by hand, in the stead of a lesson that does so on its way.
    const auto close = [] {
        TutorialGates::Instance().auto_merge = TutorialGates::Instance().isCanBackPack_ClickInfo = false;
    };
    const auto are_open = [] {
        return TutorialGates::Instance().auto_merge && TutorialGates::Instance().isCanBackPack_ClickInfo;
    };
    std::optional<Lessons> lessons(std::in_place);
    close();
    // There are two ways out, and each has to open the gates: the reset event while the lessons go
    // on, and their end without any event.
    EVENT_DEFINE::TUTORIAL_RESET.Raise();
    EXPECT_TRUE(are_open());
    close();
    lessons.reset();
    EXPECT_TRUE(are_open());
}

}  // namespace
}  // namespace game
