// 60 heroes strike as fast as they can at 1,000 enemies, beside 300 fighters that they have summoned. Each
// has a trigger that counts its attacks, and some enemies burn. Whoever dies is replaced.
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

// Slaughter sets up a crowded battle and keeps it crowded: its Tick first replaces the missing
// enemies and sets some on fire, then lets the scene play a tick. Run builds one such battle,
// times its ticks and reports the counts. The three benchmarks differ only in the health of the
// enemies and in whether effects are shown.
constexpr int32_t players = 30, heroes = 2 * players, walkers = 1000, summons = 300, ways = 5;
constexpr int32_t counts_attacks = 501;  // a trigger

BattleSpawnsConfigVO Walkers(const engine::BigInt& hp) {
    BattleSpawnsConfigVO file;
    EnemyVO& enemy = file.enemys.Add("walker");
    enemy.id = "walker";
    enemy.hp = hp;
    enemy.move_speed = 100;
    enemy.life_time = -1;
    enemy.size = 1;
    return file;
}

// Puts a wolf into the sample enemy table and has the manager read the result. This has to happen
// before the heroes summon, since they ask for it by its id.
void AddWolvesToTables() {
    auto enemies = TableOf<EnemyConfigVO>(SampleContent().Resource("enemy_config.bytes"));
    SummonActorVO& wolf = enemies.summon_info.Add("wolf");
    wolf.id = "wolf";
    wolf.prefab = "wolf";
    wolf.bullet_id = "empty";
    wolf.move_speed = 300;
    wolf.size = 1;
    wolf.base_damage = 7;
    wolf.damage_add_value = {0, 0, 0};
    wolf.life_time = 100000;
    wolf.attack_range = 3;
    wolf.attack_speed = engine::Fixed::Of("0.5");
    wolf.hp = 1000000;
    EnemyConfigManager::Instance().Read(FileOf(enemies));
}

// The constructor does all that is not to be measured: it places the heroes, gives them their
// buffs, summons the wolves and plays 300 ticks. Once it returns, the fight is in full swing and
// the scene has forgotten those ticks.
class Slaughter {
  public:
    Slaughter(const engine::BigInt& hp, bool shows_effects)
        : scene({.map = Meadow(ways, heroes),
                 .spawns = Walkers(hp),
                 .players = players,
                 .shows_effects = shows_effects}) {
        AddWolvesToTables();
        for (int32_t i = 0; i < heroes; ++i) {
            // Two heroes for each player, one of each skin: hero 5 belongs to player 3, has skin
            // 600200 and stands on pad 5.
            const int32_t session_id = i / 2 + 1;
            const int32_t skin_id = 600100 + i % 2 * 100;
            const int32_t smid = InGameShopManager::Instance().MakeHeroGoBattle(
                session_id, {.skin_id = skin_id, .star = 3, .level = 1, .ditai_index = i});
            // 600100 is born with it.
            if (skin_id == 600200) {
                PlayerInGameManager::GetPlayer(session_id)
                    ->trigger_dispatch.MakeHeroBornBuffPipeline(counts_attacks, smid);
            }
        }
        for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
            const auto add = [&](TriggerBuffType type, int32_t value) {
                BuffManagerV2::Instance().AddBuff(
                    {.source = smid, .target = smid, .type = type, .BuffValue = value});
            };
            add(TriggerBuffType::add_attack_speed, 10000);  // to the limit
            // Room for 300 / 60 = 5 more summons per hero, just as many as each calls below. The
            // limit has to be raised before they are called.
            add(TriggerBuffType::add_summon_limit, summons / heroes);
        }
        for (int i = 0; i < 60; ++i) Tick();
        for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
            const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            hero->SummonSoilder(smid, "wolf", summons / heroes, 1, "");
        }
        // Time for wolves, heroes and burning enemies to get into the fight before anything is
        // measured.
        for (int i = 0; i < 240; ++i) Tick();
        scene.ForgetTicks();
    }

    void Tick() {
        const EnemyVO& walker = *BattleConfigManager::Instance().GetEnemyDataByID("walker");
        const auto alive = GVESoldierSystem::Instance().GetAllSoilder();
        // The number missing is worked out once, before the first is added. The first tick brings
        // all 1,000; later ones replace those who are gone. The index next_ runs on and is not
        // used twice.
        for (int32_t missing = walkers - alive.Count(); missing > 0; --missing)
            AddWalker(walker, next_++, ways);
        // Up to ten enemies a tick, going round the list: with 1,000 alive, 100 ticks pass over
        // every place in it. The second condition also keeps the remainder from dividing by zero
        // when nobody is alive.
        for (int32_t i = 0; i < 10 && i < alive.Count(); ++i) {
            BuffManagerV2::Instance().AddBurnBuff({.player_session_id = 1,
                                                   .damage = 10,
                                                   .duration = 90,
                                                   .target_smid = alive[next_burning_++ % alive.Count()],
                                                   .source_id = 3000000});
        }
        scene.Tick();
    }

    // Counts the replacements: once 1,250 have been added, 250 have made up for others. Those who
    // fell since the last refill are not in it yet.
    int32_t Killed() const { return next_ - walkers; }
    // A sum since the heroes were placed, so a caller who wants a span has to subtract an earlier
    // value.
    int32_t Attacks() const {
        int32_t sum = 0;
        for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
            sum += BasicHeroManager::Instance().GetHero(smid)->attack_count;
        }
        return sum;
    }

    BattleScene scene;

  private:
    int32_t next_ = 0, next_burning_ = 0;
};

void Run(benchmark::State& state, const engine::BigInt& hp, bool shows_effects) {
    Slaughter battle(hp, shows_effects);
    // Taken before the loop, so that the attacks of the warm-up are left out. The number killed,
    // by contrast, covers the whole battle.
    const int32_t attacks = battle.Attacks();
    for (auto _ : state) {
        battle.Tick();
        state.SetIterationTime(battle.scene.LastTick());
    }
    // The health tells the two reports apart: 3,000 fits a long, the huge one does not.
    battle.scene.Report(state, hp.FitsLong() ? "slaughter" : "huge_health");
    state.counters["attacks"] =
        benchmark::Counter(battle.Attacks() - attacks, benchmark::Counter::kAvgIterations);
    state.counters["killed"] = battle.Killed();
    state.counters["summons"] = SummonSoliderSystem::Instance().GetSummonSolidList().Count();
}
void TheyDie(benchmark::State& state) {
    Run(state, 3000, false);
}
void Shown(benchmark::State& state) {
    Run(state, 3000, true);
}
void HugeHealth(benchmark::State& state) {
    // Ten to the power of 30. The first factor is made a BigInt before multiplying, as the product
    // would overflow 64 bits.
    Run(state, engine::BigInt(1000000000000000) * 1000000000000000, false);
}

BENCHMARK(TheyDie)->Name("slaughter/ours")->UseManualTime()->Iterations(300);
BENCHMARK(Shown)->Name("slaughter/shown")->UseManualTime()->Iterations(300);
BENCHMARK(HugeHealth)->Name("slaughter/huge_health")->UseManualTime()->Iterations(300);
BENCHMARK(MayTake<3000>)->Name("slaughter/peer")->UseManualTime();

}  // namespace
}  // namespace game
