// From the end of the draw of its event to the first frame of a ranked duel: the way out of the hall, the
// field, the units and the players, with all servers on this machine.
#include <chrono>
#include <stdexcept>

#include "app/trials/auto_fighter.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "tests/app/road/client_test.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

// Somebody new, who only wants to duel.
class Duellist final : public ClientTest {
  public:
    // In the middle of it.
    ~Duellist() override { BattleSyncFrameManager::Instance().Stop(); }

    double StartDuel() {
        Start();
        if (!Play().empty() || !Settle()) throw std::runtime_error("there's no way into the hall");
        Servers().Service().rooms.relay.speed = 30;  // so that a robot comes soon
        StartBattle({"pvp_rank", 1});
        if (!Await([] { return Game::Instance()->scenes.IsEnteringBattle(); }))
            throw std::runtime_error("nobody wants to fight");
        const auto begin = Clock::now();
        if (!Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }))
            throw std::runtime_error("the duel doesn't begin");
        runtime.Frame();
        return std::chrono::duration<double>(Clock::now() - begin).count();
    }

  private:
    void TestBody() override {}
};

void DuelStarts(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(Duellist().StartDuel());
}

BENCHMARK(DuelStarts)->Name("duel_start/ours")->UseManualTime()->Iterations(1);
BENCHMARK(MayTake<1'000'000>)->Name("duel_start/peer")->UseManualTime();

}  // namespace
}  // namespace game
