#include <algorithm>
#include <gtest/gtest.h>
#include <set>
#include <vector>

#include "battle/commands/waves_commands.h"
#include "battle/loop/battle_events.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/lookup.h"
#include "config/managers/table_loaders.h"
#include "config/records/buffs.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

// Fourteen small enemies and the boss come through the pass; nobody stops them.
TEST(SampleLevel, IsLostWithoutHeroes) {
    const engine::LogCapture log;
    for (const int32_t hp : {19, 20}) {
        TestBattle battle(
            {.player = TestBattle::SamplePlayer(hp),
             .map = std::make_shared<const BattleMap>(
                 TableOf<MapDataConfigVO>(SampleContent().Resource("map/m1.bytes"))),
             .spawns = TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/t1.bytes"))});
        std::vector<ExitGameType> results;
        battle.Do([&] {
            EVENT_DEFINE::TOWER_BATTLE_RESULT.Listen(engine::Callback<void(ExitGameType, int32_t)>(
                [&](ExitGameType type, int32_t) { results.push_back(type); }));
        });
        battle.Command(1, 1, command::make_enemy());
        battle.Play(3000);
        ASSERT_EQ(results.size(), 1u);
        EXPECT_EQ(results[0], hp > 19 ? ExitGameType::Win : ExitGameType::Lose);
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

// Players pay for these enemies, and a round of angels and demons waits until all of them are gone.
TEST(SampleLevels, HaveTheEnemiesThatPlayersCall) {
    LoadSampleTables();
    int challenges = 0;
    for (const TableLoader& table : TableLoaders()) {
        const auto* mode = dynamic_cast<const ModeBattleConfig*>(&table.manager());
        if (!mode) continue;
        for (const int32_t id : mode->Levels()) {
            const BattleConfigVO& level = *mode->GetBattleConfigVO(id);
            for (const ChanllengeVO& challenge : level.challenge_enemy) {
                if (!challenge.cost) continue;  // none are on offer
                const auto file = TableOf<BattleSpawnsConfigVO>(
                    SampleContent().Resource(engine::Concat("battle_spawns/", level.spawns_path, ".bytes")));
                EXPECT_TRUE(file.enemys.Find(engine::Concat(challenge.enemy_id, "_1")))
                    << challenge.enemy_id << " in " << level.spawns_path << ", level " << id << " of "
                    << table.file;
                ++challenges;
            }
        }
    }
    EXPECT_GT(challenges, 0);
}

// What players have is not offered again: where they share a list, to nobody.
TEST(SampleLevels, OfferThreePerksToEverybody) {
    const auto table = TableOf<HykesConfigVO>(SampleContent().Resource("hykes_config.bytes"));
    const struct {
        const std::vector<std::vector<int32_t>>& perks;
        size_t players;
        std::vector<size_t> choices;  // from which level of perks
    } modes[] = {
        {table.tutorial_hykes_gacha_list, 1, {0, 1}}, {table.jskp_hykes_gacha_list, 1, {0, 0}},
        {table.raid_hykes_gacha_list, 4, {0}},        {table.mgve_hykes_gacha_list, 4, {0, 1}},
        {table.bsyz_hykes_gacha_list, 4, {0, 1}},     {table.pvp_hykes_gacha_list, 4, {0, 1}},
        {table.fair_pvp_hykes_gacha_list, 4, {0, 1}},
    };
    for (const auto& mode : modes) {
        std::set<int32_t> taken;
        for (const size_t level : mode.choices) {
            std::vector<int32_t> left = mode.perks.at(level);
            std::erase_if(left, [&](int32_t perk) { return taken.contains(perk); });
            EXPECT_GE(left.size(), 3u) << "mode " << &mode - modes << ", level " << level;
            left.resize(std::min(left.size(), mode.players));
            taken.insert(left.begin(), left.end());
        }
    }
}

}  // namespace
}  // namespace game
