// Ten duels against robots that are won at once: the server fights them again while the winners read that
// they have won.
#include <chrono>
#include <memory>
#include <thread>
#include <vector>

#include "battle/recordings/recorded_battle.h"
#include "benchmarks/pairs.h"
#include "config/managers/battles/plain_player.h"
#include "engine/io/files.h"
#include "net/messages/battle_records.h"
#include "tools/local_server/pvp/duel_fight.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

void Judge(benchmark::State& state) {
    constexpr size_t duels = 10;
    const auto recorded =
        RecordedBattle::Read(engine::ReadTextFile(ContentFolder() + "/battles/pvp_robots.json").value_or(""));
    const auto& ready = recorded.start.Get<S2C_ReadyFinishData>();
    S2C_PVPReadyFinishData duel{.random_seed = ready.reandom_seed,
                                .mode = recorded.mode,
                                .gacha_num = ready.gacha_num,
                                .sites = ready.sites,
                                .season_heroes = ready.season_heroes};
    for (const S2C_ReadyFinishPlayerState& one : ready.players)
        duel.players.push_back(PlainDuellist(one.player));
    const S2C_FrameSupplement played{.frames = recorded.FramesWithCommands(),
                                     .current_frame = recorded.frames};
    const auto content = [](std::string_view path) { return SampleContent().Resource(path); };
    for (auto _ : state) {
        std::vector<std::unique_ptr<DuelFight>> fights;
        for (size_t i = 0; i < duels; ++i)
            fights.push_back(std::make_unique<DuelFight>(duel, played, content));
        for (const auto& fight : fights) {
            while (fight->Result() == DuelFight::Winner::Open)
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            if (fight->Result() == DuelFight::Winner::Unknown)
                state.SkipWithError("a duel can't be repeated");
        }
    }
}

BENCHMARK(Judge)->Name("duels_judged/ours")->UseRealTime()->Iterations(1);
BENCHMARK(MayTake<5'000'000>)->Name("duels_judged/peer")->UseManualTime()->Iterations(1);

}  // namespace
}  // namespace game
