// Three rooms of four players, all on one thread, from the first frame of a phase to its end: what a frame of
// all three needs of the processor in the busiest second. It has to be less than a frame lasts.
#include <ctime>
#include <numeric>

#include "battle/local_server/raid_ready.h"
#include "battle/local_server/raid_rooms.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/recordings/battle_replay.h"
#include "battle/robots/scripted_player.h"
#include "benchmarks/battle/battle_scene.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

// Plays a raid phase as one full battle, room 0, with the other rooms carried along by RaidRooms.
// Prepare collects the level files of all rooms, Frames plays the phase and times each frame, and
// Raid reduces those times to the busiest second. The other rooms move inside the joined hook of
// the run, so a single timed Step covers all three. The player's own decisions are made between
// two steps and are not timed.
constexpr int32_t own = 1;  // session id
constexpr int32_t rooms = 3;
// In frames, so it serves both as the length of a window and as the divisor that turns frames into
// seconds.
constexpr size_t second = BATTLE_DEFINE::FRAME_RATE;

engine::Bytes FileOfContent(std::string_view path) {
    return SampleContent().Resource(path);
}

// Reads rows from the config managers, so the tables have to be loaded before it is called.
PreparedBattle Prepare(int32_t level, int32_t phase) {
    PreparedBattle battle{.session_id = own,
                          .season_heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000},
                          .raid = {.phase = phase, .level = level, .difficulty = 1}};
    for (const int32_t hero : battle.season_heroes) battle.hero_infos[hero].id = hero;
    // Each room has a battle level of its own, which leads to a config row and from there to the
    // spawns and the map. The files are kept by battle level; that of room 0 is also the level of
    // the battle itself, as the run starts from room 0.
    for (int32_t room = 0; room < rooms; ++room) {
        const int32_t battle_level =
            FieldOf(RaidConfigManager::Instance().GetPhaseRoom(
                        {.phase = phase, .difficulty = 1, .room_id = room, .level = level}),
                    &RaidPhaseRoom::battle_level);
        if (room == 0) battle.battle_level = battle_level;
        const BattleConfigVO& row = *RaidBattleConfigManager::Instance().GetBattleConfigVO(battle_level);
        battle.raid_files[battle_level] = {
            std::make_shared<const BattleSpawnsConfigVO>(TableOf<BattleSpawnsConfigVO>(
                FileOfContent(engine::Concat("battle_spawns/", row.spawns_path, ".bytes")))),
            std::make_shared<const BattleMap>(
                TableOf<MapDataConfigVO>(FileOfContent(engine::Concat("map/", row.map_key, ".bytes"))))};
    }
    return battle;
}

double SecondsOfThisThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// The player fights and answers as a robot would.
void Act(ScriptedPlayer& player, const RaidPhase& phase) {
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    const int32_t frame = TimeUtils::GetCurrentTimeIndex();
    if (frame % 15 == 0) {
        D2D_CommondVO command = player.Next(frame / static_cast<double>(second));
        if (!command.args.empty()) battle.SendPlayerAction(std::move(command));
    }
    // Some phases have no answer; the others are asked once a second.
    if (!phase.answer || frame % BATTLE_DEFINE::FRAME_RATE != 0) return;
    // Holds the player's own id alone, so that the answer acts for nobody else. What it decides is
    // taken out and sent the same way as the player's other commands.
    RaidRobots me(0, frame, {own});
    phase.answer(me);
    for (D2D_PlayerActionsVO& action : me.TakeActions()) battle.SendPlayerAction(std::move(action.cmds));
}

std::vector<double> Frames(int32_t level, int32_t phase) {
    constexpr int32_t longest = 10 * 60 * BATTLE_DEFINE::FRAME_RATE;
    const engine::WorldScope world(std::make_shared<engine::World>());
    BattleScene::LoadTables();
    const PreparedBattle prepared = Prepare(level, phase);
    RaidRooms others(prepared);
    // Keeps a reference to the other rooms, which are declared before the run and so outlive it.
    // They play their frame first and then exchange with the frame of this room.
    const auto join = [&](D2D_SyncFrameAction& frame) {
        others.Play();
        others.Exchange(frame);
    };
    const std::unique_ptr<ReplayRun> run = ReplayRun::Begin(
        {.mode = static_cast<int32_t>(GameMode::raid), .start = RaidReadyOf(prepared, 0), .frames = longest},
        FileOfContent, {.joined = join});
    bool is_over = false;
    // Kept in a variable because Ignore needs the same callback that Listen got. It refers to a
    // local flag, so it must not stay registered after the function returns.
    const auto hear = engine::Callback<void(const C2S_RaidBattleResult&)>(
        [&](const C2S_RaidBattleResult&) { is_over = true; });
    EVENT_DEFINE::RAID_BATTLE_RESULT.Listen(hear);
    ScriptedPlayer player(players::good, 1, {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11}, own);
    std::vector<double> seconds;
    // Ends when the result is heard, or when Step returns false, for which no time is kept. The
    // frame that brings the result is still counted.
    while (!is_over) {
        const double start = SecondsOfThisThread();
        if (!run->Step()) break;
        seconds.push_back(SecondsOfThisThread() - start);
        // Comes after the clock is read; its commands are sent between two timed steps.
        Act(player, FindRaidPhase(level, phase));
    }
    EVENT_DEFINE::RAID_BATTLE_RESULT.Ignore(hear);
    return seconds;
}

template <int32_t level, int32_t phase>
void Raid(benchmark::State& state) {
    constexpr size_t shortest = 60 * second;
    for (auto _ : state) {
        const std::vector<double> seconds = Frames(level, phase);
        if (seconds.size() < shortest) state.SkipWithError("the raid was over at once");
        double busiest = 0;
        // Goes through whole seconds that do not overlap, and leaves out a last one that is not
        // full. With 30 frames to a second, 95 frames give windows at 0, 30 and 60, and the last 5
        // are dropped.
        for (size_t frame = 0; frame + second <= seconds.size(); frame += second) {
            const auto first = seconds.begin() + static_cast<std::ptrdiff_t>(frame);
            // A mean over the second, so one slow frame counts only as far as its neighbours do
            // not make up for it.
            busiest = std::max(busiest, std::accumulate(first, first + second, 0.0) / second);
        }
        state.SetIterationTime(busiest);
        state.counters["frames"] = static_cast<double>(seconds.size());
        ReportTicks(state, seconds);
    }
}

// Those with three rooms.
BENCHMARK(Raid<2, 1>)->Name("raids_2_1/ours")->UseManualTime()->Iterations(1)->Repetitions(1);
// A thirtieth of a second in microseconds: the time that a frame lasts.
BENCHMARK(MayTake<33'333>)->Name("raids_2_1/peer")->UseManualTime()->Iterations(1);
BENCHMARK(Raid<3, 2>)->Name("raids_3_2/ours")->UseManualTime()->Iterations(1)->Repetitions(1);
BENCHMARK(MayTake<33'333>)->Name("raids_3_2/peer")->UseManualTime()->Iterations(1);

}  // namespace
}  // namespace game
