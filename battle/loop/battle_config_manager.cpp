#include "battle/loop/battle_config_manager.h"

#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

template <class Manager>
bool Is(const ModeBattleConfig* family) {
    return family == &Manager::Instance();
}
template <class... Managers>
bool IsOneOf(const ModeBattleConfig* family) {
    return (Is<Managers>(family) || ...);
}

template <class T>
const T& None() {
    static const T none;
    return none;
}

}  // namespace

void BattleConfigManager::SetBattle(GameMode game_mode, int32_t battle_level) {
    game_mode_ = game_mode;
    battle_level_ = battle_level;
    const ModeRow* mode = FindModeRow(game_mode);
    family_ = mode ? &mode->tables() : nullptr;
}

void BattleConfigManager::ApplyBattleMultipliers(const std::vector<int32_t>& speed_up_arr) {
    SpeedUp speed_up;
    if (const BattleConfigVO* level = GetBattleConfigVO()) {
        if (ItemAt(speed_up_arr, 0) == 1) speed_up.wave_gap = level->wave_gap_seconds;
        if (ItemAt(speed_up_arr, 1) == 1) {
            speed_up.speed = level->move_speed_multiplier;
            speed_up.interval = level->interval_multiplier;
        }
    }
    BattleSpawns::ApplyBattleMultipliers(speed_up);
}

const BattleConfigVO* BattleConfigManager::GetBattleConfigVO(int32_t battle_level) const {
    return family_ ? family_->GetBattleConfigVO(battle_level) : nullptr;
}

const std::vector<int32_t>& BattleConfigManager::GetBackgroundMusic() const {
    return family_ ? family_->GetBackgroundMusic(battle_level_) : None<std::vector<int32_t>>();
}

int32_t BattleConfigManager::GetSubSceneCount() const {
    return family_ ? family_->GetSubSceneCount(battle_level_) : 0;
}

int32_t BattleConfigManager::GetBattleSubSceneCount() const {
    const BattleConfigVO* level = GetBattleConfigVO();
    return level ? level->sub_scene_count : 1;
}

int32_t BattleConfigManager::DefaultMapSkinId() const {
    return family_ ? family_->DefaultMapSkinId(battle_level_) : -1;
}

const std::vector<std::string>& BattleConfigManager::GetSubSceneName(int32_t skin_index) const {
    if (!family_ || IsOneOf<TowerBattleConfigManager, StoneBattleConfigManager>(family_)) {
        return None<std::vector<std::string>>();
    }
    return family_->GetSubSceneName(battle_level_, skin_index);
}

engine::Fixed BattleConfigManager::GetWaveMp(int32_t wave) const {
    return family_ ? family_->GetWaveMp(battle_level_, wave) : engine::Fixed();
}

int32_t BattleConfigManager::GetLowResourcesWave() const {
    return family_ ? family_->GetLowResourcesWave(battle_level_) : -1;
}

const ChanllengeVO* BattleConfigManager::GetChanllengeConfigVO(int32_t type) const {
    return family_ ? family_->GetChanllengeConfigVO(battle_level_, type) : nullptr;
}

int32_t BattleConfigManager::GetLevelGlow(int32_t enemy_type, int32_t player_count) const {
    return family_ ? family_->GetLevelGlow(battle_level_, enemy_type, player_count) : 0;
}

int32_t BattleConfigManager::GetMakeEnemyFrame() const {
    return family_ ? family_->GetMakeEnemyFrame(battle_level_) : -1;
}

std::vector<int32_t> BattleConfigManager::GetHeroStep(int32_t level, int32_t orange_num) const {
    return family_ ? family_->GetHeroStep(battle_level_, level, orange_num) : std::vector<int32_t>();
}

bool BattleConfigManager::PoplationIsHighestLevel(int32_t level) const {
    return family_ && family_->PoplationIsHighestLevel(battle_level_, level);
}

const PopulationShop* BattleConfigManager::GetPopulationShopDataByLevel(int32_t level) const {
    return family_ ? family_->GetPopulationShopDataByLevel(battle_level_, level) : nullptr;
}

const PopulationShop* BattleConfigManager::GetFullPopulationLevelLimit() const {
    return family_ ? family_->GetFullPopulationLevelLimit(battle_level_) : nullptr;
}

int32_t BattleConfigManager::GetPopulationMaxLevel() const {
    const BattleConfigVO* level = GetBattleConfigVO();
    return level ? static_cast<int32_t>(level->population_shop.Count()) - 1 : -1;
}

int32_t BattleConfigManager::GetBattleConditionID() const {
    const BattleConfigVO* level = GetBattleConfigVO();
    const bool has_conditions = IsOneOf<GveBattleConfigManager, RaidBattleConfigManager>(family_);
    return level && has_conditions ? level->battle_condition_id : -1;
}

const tolvi::Rows<GameEventTriggerVO>& BattleConfigManager::GameEventTriggers() const {
    return Is<GveBattleConfigManager>(family_)
               ? GveBattleConfigManager::Instance().GameEventTriggers(battle_level_)
               : None<tolvi::Rows<GameEventTriggerVO>>();
}

const GameEventParamVO* BattleConfigManager::GetEventParam(int32_t event_id) const {
    return Is<GveBattleConfigManager>(family_) ? GveBattleConfigManager::Instance().GetEventParam(event_id)
                                               : nullptr;
}

const DoPay* BattleConfigManager::GetDoPay(int32_t index) const {
    const bool pays = IsOneOf<GveBattleConfigManager, EndlessBattleConfigManager, PrologueBattleConfigManager,
                              RaidBattleConfigManager>(family_);
    return pays ? family_->GetDoPay(index) : nullptr;
}

const std::vector<int32_t>& BattleConfigManager::GetSecretDictionTalentInBattleTriggers(
    int32_t skill_id) const {
    const bool has_talents =
        IsOneOf<GveBattleConfigManager, EndlessBattleConfigManager, RaidBattleConfigManager>(family_);
    return has_talents ? family_->GetSecretDictionTalentInBattleTriggers(skill_id)
                       : None<std::vector<int32_t>>();
}

const std::string& BattleConfigManager::GetWaveBossConfigID(int32_t wave) const {
    return Is<EndlessBattleConfigManager>(family_) ? GetFirstEnemy(wave, EnemyType::WAVE_BOSS)
                                                   : None<std::string>();
}
const std::string& BattleConfigManager::GetNormalEnemyConfigID(int32_t wave) const {
    return Is<EndlessBattleConfigManager>(family_) ? GetFirstEnemy(wave, EnemyType::NORMAL)
                                                   : None<std::string>();
}

const SkipWaveInfo* BattleConfigManager::GetSkipWaveInfo(std::string_view level_and_wave) const {
    return Is<EndlessBattleConfigManager>(family_)
               ? EndlessBattleConfigManager::Instance().GetSkipWaveInfo(level_and_wave)
               : nullptr;
}

const std::vector<int32_t>& BattleConfigManager::GetGachaItemList(int32_t level) const {
    if (!family_ ||
        IsOneOf<TowerBattleConfigManager, StoryBattleConfigManager, StoneBattleConfigManager>(family_)) {
        return None<std::vector<int32_t>>();
    }
    const bool is_fair = AreHeroesEqual(game_mode_);
    return is_fair ? PvpBattleConfigManager::Instance().GetFairGachaItemList(level)
                   : family_->GetGachaItemList(level);
}

std::vector<int32_t> BattleConfigManager::GetWealthWarehouseTrigger(int32_t wealth_warehouse_level) const {
    const bool has_warehouse =
        IsOneOf<PvpBattleConfigManager, GveBattleConfigManager, EndlessBattleConfigManager,
                MgveBattleConfigManager, RaidBattleConfigManager>(family_);
    const BattleConfigVO* level = has_warehouse ? GetBattleConfigVO() : nullptr;
    std::vector<int32_t> triggers;
    if (!level) return triggers;
    for (const int32_t trigger : level->wealth_warehouse_trigger) {
        if (wealth_warehouse_level-- < 0) break;
        if (trigger >= 0) triggers.push_back(trigger);
    }
    return triggers;
}

}  // namespace game

INSTANCE(game::BattleConfigManager)
