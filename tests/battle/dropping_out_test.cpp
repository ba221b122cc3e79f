#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <utility>
#include <vector>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/time_utils.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/level_trial.h"
#include "tests/battle/raid/raid_party.h"

// What happens to one player costs nobody else the battle: the others win without him what they win with him.
// How often, and which battles, tells a table, which takes a while:
//
//     DROPPING_OUT=5 build/release/test_battle --gtest_filter='*DroppingOut*'
namespace game {
namespace {

// Called with a seed.
using Battle = std::function<bool(int32_t seed)>;

struct Tried {
    std::string name;
    Battle with_him;
    std::vector<std::pair<std::string, Battle>> without_him;
};

// So many times each; 0: only some of them, as a test.
int32_t BattlesOfTable() {
    const char* wanted = std::getenv("DROPPING_OUT");
    return wanted ? std::atoi(wanted) : 0;
}

void ExpectMostWon(const std::vector<Tried>& all) {
    const engine::LogCapture log;
    const int32_t battles = std::max(BattlesOfTable(), 1);
    int64_t fought = 0, won = 0;
    std::string table;
    for (const Tried& tried : all) {
        std::vector<int32_t> won_with_him;  // seeds
        for (int32_t seed = 1; seed <= battles; ++seed) {
            if (tried.with_him(seed)) won_with_him.push_back(seed);
        }
        table += engine::Concat(tried.name, ": with him ", won_with_him.size(), " of ", battles);
        for (const auto& [how, without_him] : tried.without_him) {
            const int64_t wins = std::ranges::count_if(won_with_him, without_him);
            fought += std::ssize(won_with_him);
            won += wins;
            table += engine::Concat(", ", how, ' ', wins);
        }
        table += '\n';
    }
    table += engine::Concat(won, " of ", fought, " are won without him\n");
    if (BattlesOfTable() > 0) std::fputs(table.c_str(), stdout);
    EXPECT_GT(fought, 0);
    EXPECT_GE(10 * won, 9 * fought) << table;
}

// ---- side by side

bool IsLastBossThere() {
    const auto all = GVESoldierSystem::Instance().GetAllSoilder();
    return std::ranges::any_of(all, [](int32_t smid) {
        const EnemyConfigComponent* enemy =
            ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
        return enemy && enemy->enemy_type() == EnemyType::FINAL_BOSS_1;
    });
}

Tried People(const char* name, int32_t players, GameMode mode, int32_t level, std::vector<int32_t> robots) {
    const auto after = [](int32_t seconds) {
        return [seconds] { return TimeUtils::GetCurrentTimeIndex() >= seconds * 30; };
    };
    const auto battle = [=](std::function<bool()> loses_last) -> Battle {
        const LevelTrial trial{
            .mode = mode,
            .battle_level = level,
            .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
            .pads = {1, 0, 3, 2, 5, 4, 7, 6, 9, 8, 11, 10, 13, 12, 15, 14, 17, 16},
            .players = players,
            .own_pads = 6,
            .robots = robots,
            .loses_last = std::move(loses_last)};
        return [trial](int32_t seed) { return trial.Play(players::good, seed).won; };
    };
    return {name,
            battle({}),
            {{"away from second 10", battle(after(10))},
             {"60", battle(after(60))},
             {"the last bosses", battle(IsLastBossThere)}}};
}

TEST(DroppingOut, CostsNobodyElseABattle) {
    std::vector<Tried> all = {People("boss of the week 2", 2, GameMode::mgve, 2, {})};
    if (BattlesOfTable() > 0) {
        all.push_back(People("boss of the week 3", 2, GameMode::mgve, 3, {}));
        all.push_back(People("co-op 4", 2, GameMode::gve, 4, {1, 2}));
        all.push_back(People("co-op 6", 2, GameMode::gve, 6, {1, 2}));
        all.push_back(People("co-op 4 of three", 3, GameMode::gve, 4, {}));
        all.push_back(People("co-op 6 of three", 3, GameMode::gve, 6, {}));
    }
    ExpectMostWon(all);
}

// ---- raids

class DroppingOutOfRaids : public ::testing::TestWithParam<int32_t> {};

TEST_P(DroppingOutOfRaids, CostsNobodyElseTheBattle) {
    std::vector<Tried> all;
    for (int32_t phase = BattlesOfTable() > 0 ? 0 : 2; phase < 3; ++phase) {
        const auto battle = [&](RaidParty party) -> Battle {
            party.level = GetParam();
            party.phase = phase;
            return [party](int32_t seed) { return party.Wins(seed); };
        };
        all.push_back({engine::Concat("raid ", GetParam(), '.', phase + 1),
                       battle({}),
                       {{"away from second 10", battle({.lost_at = 10})},
                        {"30", battle({.lost_at = 30})},
                        {"60", battle({.lost_at = 60})},
                        {"asleep from second 10", battle({.asleep_at = 10})},
                        {"30", battle({.asleep_at = 30})},
                        {"60", battle({.asleep_at = 60})}}});
    }
    ExpectMostWon(all);
}

INSTANTIATE_TEST_SUITE_P(Levels, DroppingOutOfRaids, ::testing::Range(1, 5));

TEST(DroppingOut, WinsNothingForThoseWhoAllSleep) {
    const engine::LogCapture log;
    EXPECT_TRUE((RaidParty{.people = 1}.Wins(1)));
    EXPECT_FALSE((RaidParty{.people = 1, .asleep_at = 10}.Wins(1)));
}

}  // namespace
}  // namespace game
