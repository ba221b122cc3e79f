// From the end of the draw of its event to the first frame of a duel: the way out of the hall, the field, the
// units and the players, all of it painted.
#include <chrono>

#include "app/battles/battle_entry.h"
#include "app/battles/local_battles.h"
#include "app/battles/prepare_battle.h"
#include "app/game.h"
#include "app/scenes/scene_contents.h"
#include "app/states/current_state.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/assets/assets.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "net/messages/story.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

double StartDuel() {
    constexpr int32_t level = 1, seed = 7;
    engine::Runtime runtime;
    engine::Display display(Screen(), runtime);
    const auto files = engine::Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });
    DefineScenes();
    engine::SceneObject::Make("Game").Add<Game>();
    Game::Instance()->SetState("GAME_STATE_TRANSITION");
    const auto hall = runtime.LoadScene("main");
    runtime.Run([&] { return hall->Done(); });
    ConnectLocalServer();

    S2C_PrologueStartMqCheck start;
    for (const int32_t hero : {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900}) {
        start.hero_infos[hero].id = hero;
        start.season_heroes.push_back(hero);
    }
    TakeHeroes(start);
    BattleReadyManager::Instance().SetStoryBossData(level, seed);
    LocalServerManager::Instance().Init();
    const auto begin = Clock::now();
    BattleEntry::Instance().Start(
        {.ask_ready = C2S_MESSAGE_TYPE::TRAIN_PVP_READY_FINISH, .mode = GameMode::pvp_train},
        {.battle_room_id = DEFINE::TRAIN_ROOM_ID, .battle_level = level});
    runtime.Run([] { return CurrentState::Is("GAME_STATE_PLAYING"); });
    runtime.Frame();
    glFinish();
    const double seconds = std::chrono::duration<double>(Clock::now() - begin).count();
    Game::Instance()->Object().DestroyNow();
    return seconds;
}

void DuelStarts(benchmark::State& state) {
    ReadContent();
    for (auto _ : state) state.SetIterationTime(StartDuel());
}

BENCHMARK(DuelStarts)->Name("duel_start/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<1'000'000>)->Name("duel_start/peer")->UseManualTime();

}  // namespace
}  // namespace game
