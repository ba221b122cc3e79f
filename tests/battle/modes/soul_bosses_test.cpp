#include "battle/modes/soul_bosses.h"

#include <gmock/gmock.h>
#include <utility>

#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/modes/pvp_data.h"
#include "battle/units/ecs_data_manager.h"
#include "config/records/maps.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// The souls of pets wait on the field of each player, and what he beats out of his goes to the other one, who
// has half a minute to kill it.
TEST(SoulBosses, AreChargedAndHaveToFallOnTheOtherSide) {
    constexpr int32_t comes = 10, half_a_minute = 900, beaten_out[] = {500, 700};  // frames, health by owner
    LoadSampleTables();
    TestBattle::Options duel{.mode = GameMode::pvp_1v1, .battle_level = 21, .players = 2};
    duel.map = std::make_shared<const BattleMap>(
        TableOf<MapDataConfigVO>(SampleContent().Resource("map/castles.bytes")));
    duel.spawns = TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/v2.bytes"));
    duel.spawns.spawns = {};
    WaveSVO& row = duel.spawns.spawns.Add();
    row.enemy_id = "soul";
    row.wave = row.count = 1;
    row.interval = 30;
    row.spawn_enemy_time = comes;

    TestBattle battle(duel);
    struct Soul {
        int32_t type, owner;
        int64_t total_hp;

        bool operator==(const Soul&) const = default;
    };
    const auto souls = [&] {
        return battle.Do([] {
            const ECSDataManager& units = ECSDataManager::Instance();
            std::vector<Soul> all;
            for (const int32_t smid : PVPSoldierSystem::Instance().GetAllSoilder()) {
                const EnemyConfigComponent* unit = units.soliderConfigDataDict.TryGetRefValue(smid);
                all.push_back({unit->enemy_type(), unit->owner_smid,
                               units.soliderHpDataDict.TryGetRefValue(smid)->total_hp->ToLong()});
            }
            return all;
        });
    };
    battle.Play(comes + 5);
    constexpr int32_t waits = EnemyType::PVP_CHARGE_BOSS_BASE, walks = EnemyType::PVP_CHARGE_BOSS_ATTAKC;
    EXPECT_THAT(souls(), ElementsAre(Soul{waits, 1, 1'000'000}, Soul{waits, 2, 1'000'000}));
    const auto strike = [&](int32_t owner, int64_t damage) {
        battle.Do([&] {
            const ECSDataManager& units = ECSDataManager::Instance();
            for (const int32_t smid : PVPSoldierSystem::Instance().GetAllSoilder()) {
                if (units.soliderConfigDataDict.TryGetRefValue(smid)->owner_smid != owner) continue;
                EXPECT_TRUE(MutltPhyicsManager::Instance().HasBody(smid)) << "heroes don't find it";
                HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
                health->hp = health->hp.Get() - damage;
            }
        });
    };
    for (const int32_t owner : {1, 2}) strike(owner, beaten_out[owner - 1]);
    battle.Play(half_a_minute + 5);
    EXPECT_THAT(souls(), ElementsAre(Soul{walks, 2, beaten_out[0]}, Soul{walks, 1, beaten_out[1]}));

    const auto crystals = [&] {
        return battle.Do([] {
            const PVPGameDataInBattleManager& duel = PVPGameDataInBattleManager::Instance();
            return std::pair(duel.current_blue_hp.Get(), duel.current_red_hp.Get());
        });
    };
    const auto [blue, red] = crystals();
    battle.Play(half_a_minute - 30);
    strike(2, beaten_out[0]);
    battle.Play(2);
    EXPECT_THAT(souls(), ElementsAre(Soul{walks, 1, beaten_out[1]}));
    EXPECT_EQ(crystals(), std::pair(blue, red));
    battle.Play(60);
    EXPECT_THAT(souls(), IsEmpty());
    EXPECT_EQ(crystals(), std::pair(blue - 1, red)) << "it had time enough";
}

// Behind him they would swallow those who keep the heroes from him, and help whom they are sent to.
TEST(SoulBosses, AreSentBeforeTheLastBossComes) {
    constexpr int32_t half_a_minute = 900;  // frames
    const auto table = TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/v2.bytes"));
    int32_t last_soul = 0, last_boss = 0;
    for (const WaveSVO& row : table.spawns) {
        const int32_t type = table.enemys.Find(row.enemy_id)->type;
        if (type == EnemyType::PVP_CHARGE_BOSS_BASE) last_soul = row.spawn_enemy_time + half_a_minute;
        if (type == EnemyType::FINAL_BOSS_1) last_boss = row.spawn_enemy_time;
    }
    EXPECT_GT(last_soul, half_a_minute);
    EXPECT_LT(last_soul, last_boss);
}

}  // namespace
}  // namespace game
