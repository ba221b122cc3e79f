#include <algorithm>
#include <gtest/gtest.h>
#include <map>
#include <memory>
#include <vector>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

// The heroes of the sample content against each other.
namespace game {
namespace {

// A crowd that walks round the pads and never falls.
BattleSpawnsConfigVO Crowd() {
    BattleSpawnsConfigVO spawns;
    EnemyVO& walker = spawns.enemys.Add("walker");
    walker =
        TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/p1.bytes")).enemys["moss_1"];
    walker.id = "walker";
    walker.hp = 1'000'000'000;
    WaveSVO& row = spawns.spawns.Add();
    row = {.enemy_id = "walker", .wave = 1, .count = 12, .interval = 40, .spawn_enemy_time = 1};
    return spawns;
}

class Arena : public TestBattle {
  public:
    Arena() : TestBattle(Ring()) {}

    static Options Ring() {
        return {.mode = GameMode::single_prologue,
                .map = std::make_shared<const BattleMap>(
                    TableOf<MapDataConfigVO>(SampleContent().Resource("map/m3.bytes"))),
                .spawns = Crowd()};
    }
    int32_t Place(int32_t hero, int32_t pad, int32_t star = 0) const {
        return Do([&] { return InGameShopManager::DoMakeHero(1, hero, star, 1, 0, pad); });
    }
    int64_t Damage() const {
        return Do([] { return StatisticsManager::Instance().GetPlayerStaisVO(1)->damage.Get().ToLong(); });
    }
};

TEST(HeroBalance, Print) {
    TestBattle::LoadSampleTables();
    const auto config = TableOf<HeroConfigVO>(SampleContent().Resource("hero_config.bytes"));
    for (const auto& [id, hero] : config.hero) {
        Arena battle;
        battle.Play(1);
        const int32_t smid = battle.Place(id, 1);
        battle.Play(1200);
        const int64_t before = battle.Damage();
        battle.Play(1800);
        printf("%d colour %d smid %d: %ld a second\n", id, hero.colour, smid,
               (battle.Damage() - before) / 60);
    }
}

}  // namespace
}  // namespace game
