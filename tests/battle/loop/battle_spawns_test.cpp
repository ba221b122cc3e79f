#include "battle/loop/battle_spawns.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"

namespace game {
namespace {

using engine::Fixed;
using ::testing::ElementsAre;

struct Spawn {
    const char* enemy;
    int32_t wave, time, interval, count, door = 0;
};

BattleSpawns Level(const std::vector<Spawn>& spawns) {
    BattleSpawnsConfigVO file;
    for (const auto& [id, type] : {std::pair("e1", 0), std::pair("boss", 4)}) {
        EnemyVO& enemy = file.enemys.Add(id);
        enemy.id = id;
        enemy.type = type;
        enemy.move_speed = 75;
    }
    for (const Spawn& spawn : spawns) {
        WaveSVO& row = file.spawns.Add();
        row.enemy_id = spawn.enemy;
        row.wave = spawn.wave;
        row.spawn_enemy_time = spawn.time;
        row.interval = spawn.interval;
        row.count = spawn.count;
        row.door_index = spawn.door;
    }
    return BattleSpawns(file);
}

TEST(BattleSpawns, AWaveLastsAsLongAsItsLongestRow) {
    const engine::LogCapture log;
    const BattleSpawns level = Level({{"e1", 1, 0, 30, 5}, {"boss", 1, 100, 10, 2}, {"e1", 2, 5, 1, 1}});
    EXPECT_EQ(level.GetCurrentWaveTimeIndex(1), 150);
    EXPECT_EQ(level.GetWavesLength(), 2);
    EXPECT_THAT(level.GetWaveEnemysType(0), ElementsAre(0, 4));
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    EXPECT_EQ(level.GetCurrentWaveTimeIndex(9), 0);
    EXPECT_EQ(level.GetECSEnemyConfig("who"), nullptr);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
    EXPECT_EQ(BattleSpawns().GetWavesLength(), 0);
}

// Who comes back into a battle still sees from where they come.
TEST(BattleSpawns, DoorsAreKnownAfterTheWavesHaveBeenTaken) {
    BattleSpawns level = Level({{"e1", 1, 0, 30, 5, 2}, {"boss", 2, 0, 0, 1, 3}, {"e1", 2, 0, 0, 1}});
    level.RemoveBattleSpawnsConfigVO();
    EXPECT_THAT(level.GetDoorsOfWave(1), ElementsAre(2));
    EXPECT_THAT(level.GetDoorsOfWave(2), ElementsAre(0, 3));
}

TEST(BattleSpawns, RoomsMakeItFaster) {
    BattleSpawns level = Level({{"e1", 1, 45, 31, 2}, {"e1", 2, 60, 10, 1}});
    const auto old = level.GetECSEnemyConfig("e1");
    level.ApplyBattleMultipliers({.wave_gap = 60, .speed = Fixed::Of("1.5"), .interval = Fixed::Of("0.5")});
    EXPECT_EQ(level.GetBattleSpawnsConfigVO()[0].interval, 15);
    EXPECT_EQ(level.GetBattleSpawnsConfigVO()[0].spawn_enemy_time, 22);
    EXPECT_EQ(level.GetCurrentWaveTimeIndex(1), 60 + (22 + 15) - 30);
    EXPECT_EQ(level.GetCurrentWaveTimeIndex(2), 30 + 5);  // the last one keeps its own
    EXPECT_EQ(level.GetECSEnemyConfig("e1")->move_speed, 112);
    EXPECT_EQ(old->move_speed, 75);  // of those who are already there

    BattleSpawns same = Level({{"e1", 1, 120, 0, 1}, {"e1", 2, 30, 10, 1}});
    same.ApplyBattleMultipliers({.wave_gap = 60});
    EXPECT_EQ(same.GetCurrentWaveTimeIndex(1), 150);
    same.ApplyBattleMultipliers({});
    EXPECT_EQ(same.GetCurrentWaveTimeIndex(1), 150);
}

}  // namespace
}  // namespace game
