// The last of a hundred waves, with four players whose heroes have grown as far as they can: its slowest
// tick, and the usual one. A tick counts as what it needs of the processor, with what the server and the main
// thread do for it.
#include <ctime>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/modes/wave_maker.h"
#include "battle/recordings/battle_replay.h"
#include "battle/robots/scripted_player.h"
#include "benchmarks/battle/battle_scene.h"
#include "engine/io/files.h"
#include "net/messages/endless_records.h"

namespace game {
namespace {

// Four scripted players fight a recorded endless battle anew, and the ticks after the start of
// wave 100 are timed. ForAll makes the battle and Team its players; both number them from 1 to 4,
// and the commands find their player by that session id. TicksOfLastWave runs through the earlier
// waves untimed, then times 600 ticks and returns them sorted. Slowest and Usual each play the
// whole battle again and pick one value from that list.
constexpr int32_t players = 4;
constexpr size_t last_wave = 100;
constexpr int32_t ticks = 600, longest_way = 30'000;  // frames

// The recorded battle of one player, for four who decide by themselves.
RecordedBattle ForAll() {
    RecordedBattle battle = RecordedBattle::Read(
        engine::ReadTextFile(engine::Concat(ContentFolder(), "/battles/abyss_won.json")).value());
    // The recorded commands belong to the single player of the recording and would mix with those
    // of the scripted ones. The frames are raised as well, to give the battle time to reach its
    // last wave.
    battle.commands.clear();
    battle.frames = longest_way;
    auto endless = battle.start.Get<S2C_EndlessGVEReadyFinishData>();
    // A copy, as the list it comes from is cleared on the next line.
    const S2C_ReadyFinishPlayerState one = endless.players.at(0);
    endless.players.clear();
    endless.sites.clear();
    for (int32_t session_id = 1; session_id <= players; ++session_id) {
        endless.players.emplace_back(one).player.session_id = session_id;
        endless.sites.push_back(session_id);
    }
    battle.start = std::move(endless);
    return battle;
}

// Each begins at another pad.
std::vector<ScriptedPlayer> Team() {
    constexpr int32_t pads = 30;
    ScriptedPlayer::Style patient = players::good;
    patient.skips = 0;
    std::vector<ScriptedPlayer> team;
    for (int32_t session_id = 1; session_id <= players; ++session_id) {
        std::vector<int32_t> order;
        // Multiplied before it is divided, so that the starts spread evenly: players 1 to 4 begin
        // at pads 7, 15, 22 and 0. The outer remainder wraps the order round, and each player
        // still gets all 30 pads once.
        for (int32_t pad = 0; pad < pads; ++pad) order.push_back((pad + session_id * pads / players) % pads);
        team.emplace_back(patient, session_id, std::move(order), session_id);
    }
    return team;
}

// Processor time of the calling thread alone: waiting and the work of other threads do not count.
// Only the difference of two calls means anything.
double SecondsOfThisThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Seconds; the slowest comes last.
std::vector<double> TicksOfLastWave(benchmark::State& state) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    BattleScene::LoadTables();
    std::vector<ScriptedPlayer> team = Team();
    // Adds the team's commands to a frame as it is played. Players are asked on every 15th frame,
    // with the time in seconds (frame 45 is 1.5), and a command without arguments means that the
    // player does nothing now.
    const auto play = [&](D2D_SyncFrameAction& frame) {
        constexpr int32_t looks_every = 15;  // frames
        if (frame.frame_index % looks_every != 0) return;
        for (int32_t session_id = 1; session_id <= players; ++session_id) {
            D2D_CommondVO command = team[static_cast<size_t>(session_id - 1)].Next(frame.frame_index / 30.0);
            if (!command.args.empty())
                frame.actions.push_back({.session_id = session_id, .cmds = std::move(command)});
        }
    };
    const std::unique_ptr<ReplayRun> run = ReplayRun::Begin(
        ForAll(), [](std::string_view path) { return SampleContent().Resource(path); }, {.joined = play});
    const WaveMaker& waves = *WaveMaker::Of(GameMode::endless);
    const auto has_come = [&] {
        // The size is checked first, since the start of wave 100 at index 99 may not be there yet.
        // A start that lies in the future does not count as come.
        const auto starts = waves.wave_starts.Get();
        return starts->size() >= last_wave && (*starts)[last_wave - 1] <= TimeUtils::GetCurrentTimeIndex();
    };
    // The condition does all the work. The loop also ends when Step returns false, and the check
    // after the timed ticks catches that case.
    while (!has_come() && run->Step()) {
    }
    std::vector<double> seconds;
    int32_t most_enemies = 0;
    for (int32_t tick = 0; tick < ticks; ++tick) {
        const double start = SecondsOfThisThread();
        run->Step();
        seconds.push_back(SecondsOfThisThread() - start);
        // Counted after the clock is read, so that it adds nothing to the tick.
        most_enemies = std::max(most_enemies, GVESoldierSystem::Instance().GetAllSoilder().Count());
    }
    // Times are worth something only if the wave came and the battle was still open after all 600
    // ticks.
    if (!has_come() || run->Outcome().result != BattleOutcome::undecided)
        state.SkipWithError("the battle was over before");
    state.counters["enemies"] = most_enemies;
    state.counters["heroes"] = BasicHeroManager::Instance().GetHeroes().Count();
    std::sort(seconds.begin(), seconds.end());
    return seconds;
}

void Slowest(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(TicksOfLastWave(state).back());
}
void Usual(benchmark::State& state) {
    // The list is sorted, so the middle index, 300 of 600, holds the median.
    for (auto _ : state) state.SetIterationTime(TicksOfLastWave(state)[ticks / 2]);
}

BENCHMARK(Slowest)->Name("endless/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<3000>)->Name("endless/peer")->UseManualTime()->Iterations(1);
BENCHMARK(Usual)->Name("endless_median/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<60>)->Name("endless_median/peer")->UseManualTime()->Iterations(1);

}  // namespace
}  // namespace game
