#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/battle_spawns.h"
#include "config/constants/game_mode.h"
#include "config/managers/battles/battle_config.h"

namespace game {

// What the tables say of the running battle: whatever its mode, and with its waves. Set on the main thread
// before the battle starts. Lookups answer null, 0, -1 or empty for what the mode does not have.
class BattleConfigManager : public BattleSpawns, public tolvi::WorldSingleton<BattleConfigManager> {
  public:
    // Which battle it will be; its waves come later.
    void SetBattle(GameMode game_mode, int32_t battle_level);
    // In place of all that earlier battles have left.
    void AddConfigData(const BattleSpawnsConfigVO& file) { SetSpawns(BattleSpawns(file)); }
    void Clear() { SetSpawns({}); }
    // What the room has chosen, 1 for yes: shorter gaps between waves, and faster enemies.
    void ApplyBattleMultipliers(const std::vector<int32_t>& speed_up_arr);

    GameMode game_mode() const { return game_mode_; }
    int32_t battle_level() const { return battle_level_; }
    const BattleConfigVO* GetBattleConfigVO() const { return GetBattleConfigVO(battle_level_); }
    const BattleConfigVO* GetBattleConfigVO(int32_t battle_level) const;
    const std::vector<int32_t>& GetBackgroundMusic() const;
    int32_t GetSubSceneCount() const;
    int32_t GetBattleSubSceneCount() const;
    int32_t DefaultMapSkinId() const;
    const std::vector<std::string>& GetSubSceneName(int32_t skin_index) const;
    engine::Fixed GetWaveMp(int32_t wave) const;
    int32_t GetLowResourcesWave() const;
    const ChanllengeVO* GetChanllengeConfigVO(int32_t type) const;
    // In percent, how much more health an enemy has.
    int32_t GetLevelGlow(int32_t enemy_type, int32_t player_count) const;
    int32_t GetMakeEnemyFrame() const;
    std::vector<int32_t> GetHeroStep(int32_t level, int32_t orange_num) const;
    bool PoplationIsHighestLevel(int32_t level) const;
    const PopulationShop* GetPopulationShopDataByLevel(int32_t level) const;
    const PopulationShop* GetFullPopulationLevelLimit() const;
    int32_t GetPopulationMaxLevel() const;
    int32_t GetBattleConditionID() const;
    const tolvi::Rows<GameEventTriggerVO>& GameEventTriggers() const;
    const GameEventParamVO* GetEventParam(int32_t event_id) const;
    const DoPay* GetDoPay(int32_t index) const;
    const std::vector<int32_t>& GetSecretDictionTalentInBattleTriggers(int32_t skill_id) const;
    // The first enemy of its kind in a wave, where waves may be skipped; empty without one.
    const std::string& GetWaveBossConfigID(int32_t wave) const;
    const std::string& GetNormalEnemyConfigID(int32_t wave) const;
    // By level and wave, as "12_30".
    const SkipWaveInfo* GetSkipWaveInfo(std::string_view level_and_wave) const;
    // Equipment to draw from.
    const std::vector<int32_t>& GetGachaItemList(int32_t level) const;
    std::vector<int32_t> GetWealthWarehouseTrigger(int32_t wealth_warehouse_level) const;

  private:
    void SetSpawns(BattleSpawns spawns) { static_cast<BattleSpawns&>(*this) = std::move(spawns); }

    GameMode game_mode_ = GameMode::no_in_game;
    int32_t battle_level_ = 0;
    const ModeBattleConfig* family_ = nullptr;  // null for a mode without tables
};

}  // namespace game
