#include <gtest/gtest.h>
#include <memory>

#include "battle/loop/battle_events.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "net/messages/battle.h"
#include "tests/battle/scripted_player.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

// The heroes from whom everybody draws in the first battle.
constexpr int32_t first_heroes[] = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900};

TestBattle::Options FirstBattle(int32_t seed) {
    TestBattle::Options options{
        .mode = GameMode::single_prologue,
        .seed = seed,
        .map = std::make_shared<const BattleMap>(
            TableOf<MapDataConfigVO>(SampleContent().Resource("map/m3.bytes"))),
        .spawns = TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/p1.bytes"))};
    options.room_player.gve_hero_list = {};
    for (const int32_t hero : first_heroes) options.room_player.gve_hero_list[hero].id = hero;
    return options;
}

struct Result {
    bool won = false;
    int32_t seconds = 0;
    int merges = 0;
};

Result Play(const ScriptedPlayer::Style& style, int32_t seed) {
    constexpr int32_t longest = 30 * 60 * 10;  // frames
    ScriptedPlayer player(style, seed, {1, 2, 0, 3, 4, 5, 6, 7});
    TestBattle battle(FirstBattle(seed));
    Result result;
    bool is_over = false;
    battle.Do([&] {
        EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT.Listen(
            engine::Callback<void(const C2S_SendGVEBattleResult&)>([&](const C2S_SendGVEBattleResult& end) {
                is_over = true;
                result.won = end.is_win;
            }));
    });
    while (!is_over && battle.Frame() < longest) {
        player.Act(battle);
        battle.Play(15);
    }
    EXPECT_TRUE(is_over);
    result.seconds = battle.Frame() / 30;
    result.merges = player.merges;
    return result;
}

TEST(FirstBattle, IsWonByWhoMergesHeroes) {
    struct Case {
        const char* who;
        ScriptedPlayer::Style style;
        int least_wins, most_wins;  // of 20
    };
    const Case cases[] = {
        {"good", {.slowness = 0.8, .swaps = true}, 20, 20},
        {"a beginner",
         {.slowness = 1.6,
          .sees_merge = 0.7,
          .sees_pad = 0.4,
          .sees_strength = 0.5,
          .pause_after = 8,
          .pause = 12,
          .first_action = 10,
          .sold_heroes = 1},
         18,
         20},
        {"clumsy",
         {.slowness = 2,
          .sees_merge = 0.5,
          .sees_pad = 0.2,
          .sees_strength = 0.3,
          .pause_after = 6,
          .pause = 15,
          .first_action = 15,
          .sold_heroes = 2},
         4,
         18},
        {"never merges", {.slowness = 1.2, .sees_strength = 0.7, .first_action = 8, .merges = false}, 0, 0},
        {"places two heroes and watches", {.most_actions = 6}, 0, 0},
    };
    const engine::LogCapture log;
    for (const Case& one : cases) {
        int wins = 0;
        int32_t seconds = 0;
        for (int32_t seed = 1; seed <= 20; ++seed) {
            const Result result = Play(one.style, seed);
            wins += result.won ? 1 : 0;
            seconds += result.seconds;
        }
        EXPECT_GE(wins, one.least_wins) << one.who;
        EXPECT_LE(wins, one.most_wins) << one.who;
        EXPECT_LT(seconds / 20, 6 * 60) << one.who;
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

}  // namespace
}  // namespace game
