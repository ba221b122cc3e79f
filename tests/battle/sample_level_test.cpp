#include <gtest/gtest.h>

#include "battle/loop/battle_events.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

std::shared_ptr<const BattleMap> MapOf(const MapDataConfigVO& file) {
    const auto count = static_cast<int32_t>(file.paths.Count());
    std::vector<engine::FixedVec3> table;
    tolvi::OrderedMap<std::string, int32_t> keys;
    int32_t begin = count;
    for (const auto& [key, path] : file.paths) {
        const auto length = static_cast<int32_t>(path.points.size());
        keys[key] = static_cast<int32_t>(table.size());
        table.push_back({begin, length, count});
        begin += length;
    }
    for (const auto& [key, path] : file.paths)
        table.insert(table.end(), path.points.begin(), path.points.end());
    return std::make_shared<const BattleMap>(BattleMap{
        file.di_tai->diTaiConfigVOs, file.level_door->door_group, MapPaths(std::move(table), keys)});
}

// Fourteen small enemies and the boss come through the pass; nobody stops them.
TEST(SampleLevel, IsLostWithoutHeroes) {
    const engine::LogCapture log;
    for (const int32_t hp : {19, 20}) {
        TestBattle battle(
            {.player = {.tower_level = 1, .hp = hp},
             .map = MapOf(TableOf<MapDataConfigVO>(SampleContent().Resource("map/m1.bytes"))),
             .spawns = TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/t1.bytes"))});
        std::vector<ExitGameType> results;
        battle.Do([&] {
            battle_events::TOWER_BATTLE_RESULT.Listen(engine::Callback<void(ExitGameType, int32_t)>(
                [&](ExitGameType type, int32_t) { results.push_back(type); }));
        });
        battle.Command(1, 1, {309});
        battle.Play(3000);
        ASSERT_EQ(results.size(), 1u);
        EXPECT_EQ(results[0], hp > 19 ? ExitGameType::Win : ExitGameType::Lose);
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

}  // namespace
}  // namespace game
