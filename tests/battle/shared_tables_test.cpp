#include <atomic>
#include <gmock/gmock.h>
#include <thread>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/base_defence_data.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "tests/battle/test_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

// What the screens of a battle read. Each adds up what it sees, so that nothing is left out.

int64_t ReadUnits() {
    const ECSDataManager& units = ECSDataManager::Instance();
    int64_t sum = 0;
    for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
        if (const UnitTransform* place = units.unitTransformDataDict.TryGetRefValue(smid)) {
            sum += place->Position->x.ToInt() + place->Forward->x.ToInt() + place->Scale->x.ToInt();
        }
        if (const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid)) {
            sum += health->hp > 0 && health->hp <= health->total_hp && health->shield >= 0;
            sum += health->dead_type + health->armor->ToInt();
        }
        if (const EnemyConfigComponent* unit = units.soliderConfigDataDict.TryGetRefValue(smid)) {
            sum += unit->owner_smid + unit->config->level;
        }
        if (const auto* fights = units.soldier_look_summon.TryGetRefValue(smid)) sum += *fights;
        if (const auto* soldier = GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(smid)) {
            sum += soldier->dist->ToInt() + soldier->move_speed->ToInt() + soldier->is_dizzy +
                   soldier->is_loop_move + static_cast<int32_t>(soldier->state.Get());
        }
        engine::Fixed slower;
        sum += BuffManagerV2::Instance().GetBuffValue(smid, TriggerBuffType::slow_move_speed, slower);
    }
    for (const int32_t smid : SummonSoliderSystem::Instance().GetSummonSolidList()) {
        if (const SummonSoliderData* summon = units.summonSoliderDataDict.TryGetRefValue(smid)) {
            sum += summon->state + summon->dead_frame + (summon->hp > 0);
        }
        sum += units.summonSoliderConfigDataDict.ContainsKey(smid);
    }
    return sum;
}

int64_t ReadHeroes() {
    int64_t sum = 0;
    for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero) continue;
        sum += hero->star + hero->current_mp().ToInt() + hero->mp_limit().ToInt() + hero->GetPower();
        sum += hero->attack_speed + hero->skill_speed + hero->ditai_index + hero->hero_pos->x.ToInt();
        sum += (hero->attack > 0) + hero->equipment_backpack.Count() + (hero->CurrentStateName() != "empty");
        BuffManagerV2::AllBuffs buffs;
        if (BuffManagerV2::Instance().GetAllBuff(smid, buffs)) sum += static_cast<int64_t>(buffs.size());
    }
    return sum;
}

int64_t ReadPlayers() {
    int64_t sum = 0;
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    for (const int32_t session_id : players.player_session_ids.GetReadOnlyArray()) {
        const PlayerInGameVO* player = players.GetPlayerInGameVO(session_id);
        if (!player) continue;
        sum += player->gold().ToInt() + player->soul().ToInt() + player->population + player->enemy_count;
        sum += player->hero_backpack.Count() + player->heroInBattleSMID.Count();
        sum += player->equipment_backpack.Count() + player->current_wave;
        for (int32_t pad = 0; pad < 4; ++pad) {
            sum += players.GetHeroInBattleSMID(pad) + players.ThisDitaiCanPut(pad);
        }
    }
    return sum;
}

int64_t ReadStatistics() {
    const StatisticsManager& statistics = StatisticsManager::Instance();
    int64_t sum =
        statistics.GetCurrentWave() + static_cast<int64_t>(statistics.GetPlayerTotalDamageSTA().size());
    for (const int32_t session_id : statistics.GetPlayerStaisSmids()) {
        const engine::Shared<PlayerStatisVO> player = statistics.GetPlayerStaisVO(session_id);
        if (!player) continue;
        sum += player->kill_count + player->gold + (player->damage > 0);
        for (const StatisVO& row : player->GetHerosTotalDamageSTA()) sum += row.value;
        for (const int32_t wave : player->GetHeroInBattleWaveList()) {
            for (const auto& [original_id, hero] : player->GetHeroStaisVODictByWaveIndex(wave)) {
                sum += hero->kill + (hero->dps >= 0) + hero->end_index;
                sum += static_cast<int64_t>(hero->equipmentStaisVOs->Get()->size());
            }
        }
        sum += statistics.GetPlayerStatisticsValue(PlayerStatisType::DAMAGE, session_id).size() > 0;
    }
    return sum;
}

int64_t ReadRules() {
    const TowerGameDataInBattleManager& rules = TowerGameDataInBattleManager::Instance();
    return rules.current_wave() + rules.current_blue_hp() + rules.blue_hp_total() + rules.battle_runing();
}

TEST(SharedTablesThreads, AreReadWhileABattleFights) {
    const engine::LogCapture log;
    TestBattle::Options options{
        .players = 2,
        .player = TestBattle::SamplePlayer(1000),
        .map = std::make_shared<const BattleMap>(
            TableOf<MapDataConfigVO>(SampleContent().Resource("map/m1.bytes"))),
        .spawns = TableOf<BattleSpawnsConfigVO>(SampleContent().Resource("battle_spawns/t2.bytes"))};
    for (const int32_t hero : {600100, 600200}) options.player.battle_array[hero].star = 4;
    TestBattle alone(options);
    options.has_thread = true;
    TestBattle battle(options);
    int64_t seen = 0;
    for (TestBattle* one : {&battle, &alone}) {
        one->Script("1 1 4 600100 0\n1 2 4 600200 1\n20 1 309\n300 1 4 600200 2\n420 2 4 600100 3");
    }
    for (int i = 0; i < 4; ++i) {
        alone.Play(300);
        battle.Play(300, [&] {
            seen += ReadUnits() + ReadHeroes() + ReadPlayers() + ReadStatistics() + ReadRules();
        });
        EXPECT_EQ(battle.Digest(), alone.Digest());
    }
    EXPECT_NE(seen, 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

// The player leaves while the last enemy falls.
TEST(SharedTablesThreads, ABattleEndsOnce) {
    TestBattle battle;
    battle.Do([] {
        std::atomic<int> results = 0;
        battle_events::TOWER_BATTLE_RESULT.Listen(
            engine::Callback<void(ExitGameType, int32_t)>([&](ExitGameType, int32_t) { ++results; }));
        TowerGameDataInBattleManager& rules = TowerGameDataInBattleManager::Instance();
        for (int times = 1; times <= 1000; ++times) {
            rules.Clear();
            rules.Init({.game_mode = GameMode::tower, .battle_level = 1}, 1);
            std::thread other([world = engine::World::Share()] {
                const engine::WorldScope scope(world);
                TowerGameDataInBattleManager::Instance().Gameover(true);
            });
            rules.ForceGameOver();
            other.join();
            ASSERT_EQ(results, times);
        }
    });
}

}  // namespace
}  // namespace game
