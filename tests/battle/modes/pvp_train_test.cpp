#include <gmock/gmock.h>
#include <set>

#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/commands/challenges.h"
#include "battle/commands/tutorial.h"
#include "battle/modes/pvp_waves.h"
#include "battle/modes/soul_bosses.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_properties.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::Pair;
using ::testing::UnorderedElementsAre;

// Enemies have twice the health when two players fight, and a challenge brings one of them.
class DuelTraining : public ::testing::Test {
  protected:
    static TestBattle::Options Duel(GameMode mode) {
        TestBattle::Options options{.mode = mode, .players = 2};
        options.spawns.spawns = {};
        options.spawns.enemys.Add("thief_1") = options.spawns.enemys["e1"];
        return options;
    }
    static WaveSVO Wave(int32_t count) {
        WaveSVO wave;
        wave.enemy_id = "e1";
        wave.wave = 1;
        wave.count = count;
        wave.interval = 20;
        return wave;
    }
    // Their sides and their health.
    static std::vector<std::pair<uint8_t, int64_t>> Enemies(const TestBattle& battle) {
        return battle.Do([] {
            std::vector<std::pair<uint8_t, int64_t>> enemies;
            const ECSDataManager& units = ECSDataManager::Instance();
            for (const int32_t smid : PVPSoldierSystem::Instance().GetAllSoilder()) {
                enemies.emplace_back(units.soliderConfigDataDict.TryGetRefValue(smid)->group,
                                     units.soliderHpDataDict.TryGetRefValue(smid)->total_hp->ToLong());
            }
            return enemies;
        });
    }

    const TestTable<PVPLevelCampaignConfigManager, PVPLevelCampaignConfigVO> bosses{
        "pvp_level_campaign",
        R"({"soul_boss_data": [{"boss_type": 0}, {"boss_type": 1}, {"boss_type": 2}]})"};
    const TestTable<PvpBattleConfigManager, PvpBattleConfigVO> level{"pvp_battle_config",
                                                                     R"({"level_info": {"1": {
        "map_key": "m1", "spawns_path": "t1", "hp": 7, "gold": 500, "level_glow": [{"two": 100}],
        "challenge_enemy": [{"enemy_id": "thief", "type": 0, "count": 1, "interval": 10, "cost": {"type": 0, "count": 10}}]}}})"};
};

TEST_F(DuelTraining, EnemiesAreAsStrongAsForOne) {
    using namespace InGameShopManager;
    constexpr uint8_t blue = EnemyConfigComponent::BLUE_GROUP, red = EnemyConfigComponent::RED_GROUP;
    TestBattle battle(Duel(GameMode::pvp_train));
    battle.Play(1);
    battle.Do([] {
        EXPECT_EQ(std::get<int32_t>(GetPropertyPlayer(1, TriggerPropertyPlayer::CURRENT_PVP_HP)), 7);
        EXPECT_EQ(PVPTutotialMakeEnemy(1, Wave(1)), Refusal::none);
        EXPECT_EQ(PVPTutotialWaveMakeEnemy(2, Wave(1), 1), Refusal::none);
        EXPECT_EQ(PVPTutotialChanllengeMakeEnemy(1, 0), Refusal::none);
    });
    battle.Play(63);
    EXPECT_THAT(Enemies(battle), ElementsAre(Pair(blue, 100), Pair(red, 100), Pair(blue, 100)));
    battle.Do([] {
        const SoulStateBehaviorData& bosses = SoulStateBehaviorData::Instance();
        EXPECT_NE(bosses.GetBossType(0), bosses.GetBossType(1)) << "they were drawn";
        EXPECT_EQ(StatisticsManager::Instance().GetCurrentWave(), 1) << "that of the challenge";
    });
}

TEST_F(DuelTraining, NobodyStrikesASoulBossAtItsPlace) {
    TestBattle::Options duel = Duel(GameMode::pvp_train);
    EnemyVO soul_boss = duel.spawns.enemys["boss"];
    soul_boss.type = EnemyType::PVP_CHARGE_BOSS_BASE;
    duel.spawns.enemys.Add("boss") = soul_boss;
    TestBattle battle(duel);
    battle.Play(1);
    battle.Do([] {
        for (const char* enemy : {"e1", "boss"}) {
            WaveSVO wave = Wave(1);
            wave.enemy_id = enemy;
            EXPECT_EQ(InGameShopManager::PVPTutotialMakeEnemy(1, wave), Refusal::none);
        }
    });
    battle.Play(63);
    battle.Do([] {
        std::vector<std::pair<std::string, bool>> bodies;
        for (const int32_t smid : PVPSoldierSystem::Instance().GetAllSoilder()) {
            const auto* unit = ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
            bodies.emplace_back(unit->config->config_id, MutltPhyicsManager::Instance().HasBody(smid));
        }
        EXPECT_THAT(bodies, UnorderedElementsAre(Pair("e1", true), Pair("boss", false)));
    });
}

// Whoever asks for one by the command of the other modes pays for nothing.
TEST_F(DuelTraining, OnlyThereTheCommonChallengeBringsAnybody) {
    for (const bool is_training : {false, true}) {
        TestBattle battle(Duel(is_training ? GameMode::pvp_train : GameMode::pvp_1v1));
        battle.Play(1);
        const auto gold = [&] { return battle.Do([] { return PlayerInGameManager::GetPlayer(1)->gold(); }); };
        const engine::Fixed before = gold();
        battle.Do([] { EXPECT_EQ(InGameShopManager::Chanllenge(1, 0), Refusal::none); });
        EXPECT_EQ(gold(), before - 10);
        battle.Play(63);
        EXPECT_EQ(Enemies(battle).size(), is_training ? 1u : 0u);
    }
}

// What is still to come counts when battles are compared.
TEST_F(DuelTraining, EveryPartOfAWaveIsInTheDigest) {
    const auto digest_with = [](const WaveSVO& wave, int32_t session_id) {
        TestBattle battle(Duel(GameMode::pvp_train));
        battle.Play(1);
        battle.Do([&] { InGameShopManager::PVPTutotialMakeEnemy(session_id, wave); });
        return battle.Digest();
    };
    const WaveSVO usual = Wave(3);
    WaveSVO faster = usual, other_door = usual;
    faster.interval = 10;
    other_door.door_index = 1;
    const std::set<uint64_t> digests = {digest_with(usual, 1), digest_with(usual, 2), digest_with(Wave(4), 1),
                                        digest_with(faster, 1), digest_with(other_door, 1)};
    EXPECT_EQ(digests.size(), 5u);
    EXPECT_EQ(digests.count(digest_with(usual, 1)), 1u);
}

}  // namespace
}  // namespace game
