// Twenty minutes of a tower battle are caught up by a client that joins late: five players, ten heroes, and
// 100 enemies on the field at any time. It has to be 250 times faster than the battle was played.
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "benchmarks/battle/battle_scene.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

constexpr int32_t players = 5, minutes = 20, frames = minutes * 60 * 30;
constexpr int32_t most_microseconds = minutes * 60 * 1000000 / 250;

// Each enemy that comes lives for about 50 seconds, unless a hero kills it before.
BattleSpawnsConfigVO Siege() {
    BattleSpawnsConfigVO file;
    for (const bool is_boss : {false, true}) {
        const std::string id = is_boss ? "boss" : "walker";
        EnemyVO& enemy = file.enemys.Add(id);
        enemy.id = id;
        enemy.type = is_boss ? EnemyType::FINAL_BOSS_1 : EnemyType::NORMAL;
        enemy.hp = 4000;
        enemy.move_speed = 20;
        enemy.life_time = -1;
        enemy.attack = 1;
        enemy.size = 1;
        enemy.pop = 1;
    }
    constexpr int32_t interval = 60;
    for (const bool is_boss : {false, true}) {
        WaveSVO& row = file.spawns.Add();
        row.enemy_id = is_boss ? "boss" : "walker";
        row.wave = is_boss ? 2 : 1;
        row.count = is_boss ? 1 : frames / interval;
        row.interval = interval;
        row.door_open_time = -1;
        row.door_close_time = -1;
    }
    return file;
}

// That of the sample level, with a door for each player and pads beside the way.
std::shared_ptr<const BattleMap> Pass() {
    const auto file = TableOf<MapDataConfigVO>(SampleContent().Resource("map/m1.bytes"));
    BattleMap map(file);
    while (map.door_group.Count() < players) map.door_group.Add() = DoorGroupData(map.door_group[0]);
    for (int32_t pad = static_cast<int32_t>(map.pads.Count()); pad < 2 * players; ++pad) {
        DiTaiConfigVO& row = map.pads.Add();
        row.index = pad;
        row.is_blue_team = true;
        row.pos_x = 1 + pad % 5;
        row.pos_z = pad % 2 ? 4 : -1;
    }
    return std::make_shared<const BattleMap>(std::move(map));
}

std::vector<D2D_SyncFrameAction> Commands() {
    D2D_SyncFrameAction placing{.frame_index = 1};
    for (int32_t pad = 0; pad < 2 * players; ++pad) {
        placing.actions.push_back(BattleScene::Command(pad / 2 + 1, {4, 600100 + pad % 2 * 100, pad}));
    }
    return {placing, {.frame_index = 10, .actions = {BattleScene::Command(1, {309})}}};
}

void Rejoin(benchmark::State& state) {
    const BattleScene::Options battle{.map = Pass(),
                                      .spawns = Siege(),
                                      .players = players,
                                      .missed_commands = Commands(),
                                      .missed_frames = frames};
    int64_t alive = 0, passes = 0;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        BattleScene scene(battle);
        while (scene.IsCatchingUp()) {
            scene.Pass();
            alive += GVESoldierSystem::Instance().GetAllSoilder().Count();
            ++passes;
        }
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        scene.Report(state, "rejoin");
    }
    state.counters["alive"] = static_cast<double>(alive) / static_cast<double>(passes);
}

BENCHMARK(Rejoin)->Name("rejoin/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<most_microseconds>)->Name("rejoin/peer")->UseManualTime()->Iterations(1);

}  // namespace
}  // namespace game
