// 5,000 enemies walk through the ranges of 60 heroes and 40 areas that slow them. Nobody fights: this is
// what walking, areas and buffs cost in a tick.
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "benchmarks/battle/battle_scene.h"

namespace game {
namespace {

// March fills a meadow with walkers, hero ranges and slowing areas, lets the scene settle, and
// then times one scene tick per iteration. The ranges are bare circles in the physics manager with
// no heroes behind them, so they cost contacts but strike nobody. The template flag runs the same
// march with or without effects.
constexpr int32_t walkers = 5000, ways = 10, hero_ranges = 60, slow_areas = 40;

BattleSpawnsConfigVO Walkers() {
    BattleSpawnsConfigVO file;
    EnemyVO& enemy = file.enemys.Add("walker");
    enemy.id = "walker";
    enemy.hp = 100;
    enemy.move_speed = 100;
    enemy.life_time = -1;
    enemy.size = 1;
    return file;
}

template <bool shows_effects>
void March(benchmark::State& state) {
    BattleScene scene({.map = Meadow(ways, 0), .spawns = Walkers(), .shows_effects = shows_effects});
    const EnemyVO& walker = *BattleConfigManager::Instance().GetEnemyDataByID("walker");
    for (int32_t i = 0; i < walkers; ++i) AddWalker(walker, i, ways);
    // Spreads points over 45 units of width and over rows 6 apart, wrapping after the last way.
    // Point 7 gives 49, so x is 49 % 45 = 4 and the row is 49 / 45 * 6 = 6.
    const auto place = [](int32_t i) { return engine::FixedVec2{i * 7 % 45, i * 7 / 45 * 6 % (6 * ways)}; };
    for (int32_t i = 0; i < hero_ranges; ++i) {
        MutltPhyicsManager::Instance().CreatorCircleBody(
            3, place(i), {1000000 + i, CustomUserData::TYPE_HERO_ATTACK_RANG, true}, false);
    }
    for (int32_t i = 0; i < slow_areas; ++i) {
        // Areas take the odd points, 1 to 79. The first 30 therefore lie right on hero ranges, and
        // walkers there are in both at once. The ids start elsewhere than those of the ranges.
        BuffManagerV2::Instance().AddRangeBuff({.player_session_id = 1,
                                                .source_id = 2000000 + i,
                                                .is_watch = true,
                                                .buff_type = TriggerBuffType::slow_move_speed,
                                                .buff_value = 30,
                                                .range = 3,
                                                .pos = place(i * 2 + 1)});
    }
    // Lets the walkers get under way first; ForgetTicks then keeps these 100 ticks out of the
    // report.
    for (int i = 0; i < 100; ++i) scene.Tick();
    scene.ForgetTicks();
    for (auto _ : state) {
        scene.Tick();
        state.SetIterationTime(scene.LastTick());
    }
    scene.Report(state, "march");
}

BENCHMARK(March<false>)->Name("march/ours")->UseManualTime()->Iterations(300);
BENCHMARK(March<true>)->Name("march/shown")->UseManualTime()->Iterations(300);
BENCHMARK(MayTake<3000>)->Name("march/peer")->UseManualTime();

}  // namespace
}  // namespace game
