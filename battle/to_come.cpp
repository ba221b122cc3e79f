// Operations that the rest of a battle already calls and that do nothing yet. Whoever writes one takes it out
// here.
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/bullet_in_game_system_manager.h"
#include "battle/combat/attack/enemy_attack_commond_system.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/modes/game_mechanics.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/robots/pvp_robot_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/player_trigger_dispatch.h"
#include "battle/triggers/trigger_game_manager.h"

namespace game {

// Players.
void PlayerInGameVO::AddResByWave(int32_t) {}
void PlayerInGameVO::AddPopExp(int32_t) {}

// Heroes.
void BasicHero::OnRegister() {}
void BasicHero::Update() {}
void BasicHero::Clear() {}
void BasicHero::AddTo(StateDigest&) const {}
void PetManager::Init() {}
void PetManager::Update() {}
void PetManager::Clear() {}
void SkillInGameManager::Init() {}
void SkillInGameManager::Update() {}
void SkillInGameManager::Clear() {}

// Hits and summons.
void AttackCommondSystem::Init() {}
void AttackCommondSystem::FrameUpdate() {}
void AttackCommondSystem::Clear() {}
AttackCommond& AttackCommondSystem::CreateAttackCommond(const AttackCommond& values) {
    AttackCommond& commond = pool_.Spawn();
    const int32_t id = commond.bucket_id;
    commond = values;
    commond.bucket_id = id;
    return commond;
}
void EnemyAttackCommondSystem::Init() {}
void EnemyAttackCommondSystem::FrameUpdate() {}
void EnemyAttackCommondSystem::Clear() {}
void EnemyAttackCommondSystem::DoAttack(int32_t bucket_id) {
    AttackCommondSystem::Instance().ReturnCommond(bucket_id);
}
void BulletInGameSystemManager::Init() {}
void BulletInGameSystemManager::FrameUpdate() {}
void BulletInGameSystemManager::Clear() {}
void SummonSoliderSystem::Init() {}
void SummonSoliderSystem::FrameUpdate() {}
void SummonSoliderSystem::Clear() {}

// Buffs.
void BuffManagerV2::Init(const std::vector<int32_t>&) {}
void BuffManagerV2::FrameUpdate() {}
void BuffManagerV2::Clear() {}
void BuffManagerV2::AddTo(StateDigest&) const {}
bool BuffManagerV2::GetBuffValue(int32_t, TriggerBuffType, engine::Fixed& value) const {
    value = 0;
    return false;
}

// Triggers.
void TriggerGameManager::Init() {}
void TriggerGameManager::FrameUpdate() {}
void TriggerGameManager::Clear() {}
void TriggerGameManager::AddSourceDB(int32_t) {}
void TriggerGameManager::RemoveSourceDB(int32_t) {}
void PlayerTriggerDispatch::Init(int32_t, PlayerInGameVO&) {}
void PlayerTriggerDispatch::OnFrameUpdate() {}
void PlayerTriggerDispatch::Clear() {}
int32_t PlayerTriggerDispatch::AddTriggerRunTime(int32_t, int32_t, int32_t, int32_t) {
    return -1;
}
void PlayerTriggerDispatch::MakePlayerCardAllLevelPipeline(int32_t) {}
void PlayerTriggerDispatch::MakeEndlessSkillPipeline(std::span<const int32_t>, int32_t) {}
void PlayerTriggerDispatch::MakeOrnamentBuffPipeline(std::span<const int32_t>) {}
void PlayerTriggerDispatch::MakeEnemyAddPipeline(int32_t, int32_t) {}

// Mechanics of the map.
void GameMechanicsFreezeHeroManager::SetRandomHero(int32_t, int32_t, int32_t, const std::string&) {}
void GameMechanicsTransferDoorManager::InstantiateDoor(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsTransferDoorManager::InstantiateBurrow(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsInstantiateEnemyManager::InstantiateEnemy(const std::string&, const MechanicsPlace&) {}
void GameMechanicsCureTrapManager::Instantiate(int32_t, int32_t, const MechanicsPlace&) {}

// Perks, robots, statistics.
void HykesInGameManager::Init(const tolvi::FixedArray<int32_t>&, GameMode, int32_t) {}
void HykesInGameManager::TowerInitHykes() {}
void HykesInGameManager::FrameUpdate() {}
void HykesInGameManager::Clear() {}
void PvpRobotManager::Init() {}
void PvpRobotManager::Update() {}
void PvpRobotManager::Clear() {}
void StatisticsManager::Init(const tolvi::FixedArray<engine::Shared<const PlayerRoomInfoVO>>&) {}
void StatisticsManager::InitPlayerGold(int32_t, int32_t) {}
void StatisticsManager::AddGlod(int32_t, int32_t) {}
void StatisticsManager::AddSpendGold(int32_t, int64_t) {}
void StatisticsManager::AddSoul(int32_t, engine::Fixed) {}
void StatisticsManager::ReduceSoul(int32_t, engine::Fixed) {}
void StatisticsManager::SetPlayerHP(int32_t, bool, int32_t, int32_t) {}
void StatisticsManager::UpdateWaveData(int32_t, int32_t) {}
void StatisticsManager::SetDataWhenBattleResult() {}
void StatisticsManager::SetMVP(int32_t) {}

// Commands: refused.
int32_t InGameShopManager::TowerGoBattleFromBackPack(int32_t, int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::TowerSellHeroFromBattle(int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::StoneGoBattleFromBackPack(int32_t, int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::StoneSellHeroFromBattle(int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::UpdateHeroEquipMax(int32_t, int32_t, int32_t) {
    return 0;
}
bool InGameShopManager::HandUseSkill(int32_t, engine::FixedVec3) {
    return false;
}
int32_t InGameShopManager::SetUseHeroSkillType(int32_t, int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::HandUseSkillToGround(int32_t, int32_t, int32_t) {
    return 0;
}
int32_t InGameShopManager::PetEmoji(int32_t, int32_t, int32_t) {
    return 0;
}

}  // namespace game
