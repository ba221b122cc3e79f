// 3,000 enemies walk over a field that is seen as a whole, each with a bar: whole frames of the screen, from
// the battle's tables to the last pixel. What the battle itself needs for its ticks doesn't count.
#include "battle/units/ecs_data_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/bench_screen.h"
#include "engine/core/callback.h"
#include "engine/render/display.h"
#include "engine/render/gl.h"
#include "engine/scene/runtime.h"
#include "ui/battle/battle_stage.h"
#include "ui/battle/field/camera_move.h"

namespace game {
namespace {

using Clock = std::chrono::steady_clock;

constexpr int32_t walkers = 3000, ways = 10;

BattleSpawnsConfigVO Walkers() {
    BattleSpawnsConfigVO file;
    EnemyVO& enemy = file.enemys.Add("walker");
    enemy.id = "walker";
    enemy.prefab = "enemy/goblin";
    enemy.hp = 100;
    enemy.move_speed = 100;
    enemy.life_time = -1;
    enemy.size = 1;
    enemy.shadow_size = 1;
    return file;
}

// High enough to see all ways at once.
std::shared_ptr<const MapCameraConfigVO> Above() {
    auto cameras = std::make_shared<MapCameraConfigVO>();
    CVector3& place = cameras->default_transforms_pos.emplace_back().Add();
    place.x = 22;
    place.y = 78;
    place.z = -22;
    cameras->default_transforms_euler_angles.Add().x = 56;
    return cameras;
}

class Army {
  public:
    Army() {
        const EnemyVO& walker = *BattleConfigManager::Instance().GetEnemyDataByID("walker");
        for (int32_t i = 0; i < walkers; ++i) {
            const int32_t smid = AddWalker(walker, i, ways);
            ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid)->hp = 20 + i % 80;
        }
        battle_.Tick();
        BattleStage::Instance().Enter({.battle = {.map = map_}, .cameras = Above()});
        runtime_.Plug(engine::Phase::Entities, [this] { filling_ = Clock::now(); });
        runtime_.Plug(engine::Phase::LateSteps, [this] { filled_ = Clock::now(); });
        do {
            Frame();
        } while (CameraMove::IsOpening());  // behind clouds
    }
    ~Army() { BattleStage::Instance().Clear(); }

    struct Seconds {
        double whole;
        double queues;  // until all that is to be drawn is known
    };
    Seconds Frame() {
        battle_.Tick();
        const auto seconds = [](auto duration) { return std::chrono::duration<double>(duration).count(); };
        const auto begin = Clock::now();
        BattleStage::Instance().Update();
        const auto compared = Clock::now();
        runtime_.Frame();
        glFinish();
        return {seconds(Clock::now() - begin), seconds(compared - begin + (filled_ - filling_))};
    }

  private:
    const std::shared_ptr<const BattleMap> map_ = Meadow(ways, 0);
    BattleScene battle_{{.map = map_, .spawns = Walkers(), .shows_effects = true}};
    engine::Runtime runtime_;
    engine::Display display_{Screen(), runtime_};
    Clock::time_point filling_, filled_;
};

template <double Army::Seconds::*part>
void Frames(benchmark::State& state) {
    Army army;
    for (auto _ : state) state.SetIterationTime(army.Frame().*part);
}

BENCHMARK(Frames<&Army::Seconds::whole>)->Name("army/ours")->UseManualTime()->Iterations(100);
BENCHMARK(MayTake<16'000>)->Name("army/peer")->UseManualTime();
BENCHMARK(Frames<&Army::Seconds::queues>)->Name("army_queues/ours")->UseManualTime()->Iterations(100);
BENCHMARK(MayTake<1'000>)->Name("army_queues/peer")->UseManualTime();

}  // namespace
}  // namespace game
