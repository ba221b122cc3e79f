// Ten robots at the Two Banks, five a side, in the ten seconds in which most enemies are on the field. A tick
// counts with what the server and the main thread do for it.
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/recordings/battle_replay.h"
#include "benchmarks/battle/battle_scene.h"
#include "config/managers/battles/robot_config_manager.h"
#include "engine/io/files.h"
#include "net/messages/battle_records.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

constexpr int32_t pairs = 5, pads_of_pair = 16;
constexpr int32_t first_frame = 5580, ticks = 300;

// Each pair of opponents has doors and pads like those of a duel, its pads a step away from the others'.
engine::Bytes MapOfTeams(engine::ByteView duel) {
    auto map = TableOf<MapDataConfigVO>(duel);
    const DiTaiConfigData pads = *map.di_tai;
    const LevelDoorsConfigData doors = *map.level_door;
    DiTaiConfigData& all_pads = map.di_tai.Create();
    LevelDoorsConfigData& all_doors = map.level_door.Create();
    for (int32_t pair = 0; pair < pairs; ++pair) {
        for (const DiTaiConfigVO& pad : pads.diTaiConfigVOs) {
            DiTaiConfigVO& own = all_pads.diTaiConfigVOs.Add();
            own = pad;
            own.index += pair * pads_of_pair;
            own.pos_x += pair;
        }
        for (const DoorGroupData& door : doors.door_group) all_doors.door_group.Add() = door;
    }
    return FileOf(map);
}

// Robots find their pads by seat. Those of teams stand behind those of a duel's two seats.
void SeatRobots() {
    constexpr size_t rows_of_duel = 8;
    auto robots = TableOf<RobotConfigVO>(SampleContent().Resource("robot_config.bytes"));
    robots.put_position.resize(rows_of_duel);
    for (int32_t pair = 0; pair < pairs; ++pair) {
        for (size_t row = 0; row < rows_of_duel; ++row) {
            std::vector<int32_t> pads = robots.put_position[row];
            for (int32_t& pad : pads) pad += pair * pads_of_pair;
            robots.put_position.push_back(std::move(pads));
        }
    }
    RobotConfigManager::Instance().Read(FileOf(robots));
}

// The recorded duel with five times its players, all of them as quick as robots can be. With this seed
// neither side falls before the last boss.
RecordedBattle TenRobots() {
    constexpr int32_t quickest = 5, seed = 6;
    RecordedBattle battle = RecordedBattle::Read(
        engine::ReadTextFile(engine::Concat(ContentFolder(), "/battles/pvp_robots.json")).value());
    battle.mode = static_cast<int32_t>(GameMode::pvp_nvn);
    auto room = battle.start.Get<S2C_ReadyFinishData>();
    room.reandom_seed = seed;
    room.sites.clear();
    const std::vector<S2C_ReadyFinishPlayerState> duellists = std::exchange(room.players, {});
    for (int32_t seat = 0; seat < 2 * pairs; ++seat) {
        S2C_RoomPlayerState& robot = room.players.emplace_back(duellists.at(seat % 2)).player;
        robot.session_id = seat + 1;
        robot.robot_level = quickest;
        room.sites.push_back(robot.session_id);
    }
    battle.start = std::move(room);
    return battle;
}

void Duel(benchmark::State& state) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    BattleScene::LoadTables();
    SeatRobots();
    const std::unique_ptr<ReplayRun> duel =
        ReplayRun::Begin(TenRobots(),
                         [](std::string_view path) {
                             const engine::Bytes file = SampleContent().Resource(path);
                             return path.starts_with("map/") ? MapOfTeams(file) : file;
                         },
                         {.missed_frames = first_frame});
    std::vector<double> seconds;
    int64_t enemies = 0;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        duel->Step();
        seconds.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        state.SetIterationTime(seconds.back());
        enemies += PVPSoldierSystem::Instance().GetAllSoilder().Count();
    }
    ReportTicks(state, seconds);
    state.counters["enemies"] =
        benchmark::Counter(static_cast<double>(enemies), benchmark::Counter::kAvgIterations);
    state.counters["heroes"] = BasicHeroManager::Instance().GetHeroes().Count();
    if (duel->Outcome().result != BattleOutcome::undecided) state.SkipWithError("the duel was over before");
}

BENCHMARK(Duel)->Name("duel/ours")->UseManualTime()->Iterations(ticks);
BENCHMARK(MayTake<3000>)->Name("duel/peer")->UseManualTime();

}  // namespace
}  // namespace game
