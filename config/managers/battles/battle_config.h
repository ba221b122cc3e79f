#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "base/storage/manifest_data.h"
#include "config/records/battle_levels.h"

namespace game {

// A battle level in the shape that all modes share; config/records/battle_levels.schema tells what the fields
// mean. What a mode doesn't have stays as it is here.
struct BattleConfigVO {
    int32_t level = 0;
    tolvi::Rows<GameEventTriggerVO> game_event_trigger;
    int32_t pop_add_exp = 0;
    int32_t pop_wave_add_exp = 0;
    int32_t add_exp_cost_gold = 0;
    int32_t add_exp_cost_soul = 0;
    int32_t same_hero_can_battle_count = 0;
    std::string spawns_path;
    int32_t hp = 0;
    std::vector<engine::Fixed> wave_mp;
    std::vector<std::vector<float>> crystal_pos;
    std::vector<int32_t> battle_equips;
    std::string extra_sub_scene;
    std::vector<int32_t> skip_wave;
    std::vector<std::vector<engine::Fixed>> soul_boss_birth_pos;
    std::vector<std::vector<engine::Fixed>> soul_boss_birth_dir;
    tolvi::Rows<PopulationShop> population_shop;
    std::vector<std::vector<float>> destroy_crystal_pos;
    tolvi::Rows<LevelGlow> level_glow;
    int32_t low_resources_remind = 0;
    int32_t hero_transmit_cost_type = 0;
    std::vector<int32_t> music_background;
    int32_t battle_condition_id = 0;
    std::vector<int32_t> battle_ban_buff;
    std::vector<std::string> battle_condition_desc;
    std::string name;
    std::string scene_name;
    int32_t sub_scene_count = 0;
    std::vector<int32_t> sub_scene;
    int32_t hero_transmit_cd = 0;
    std::string map_key;
    int32_t default_map = 0;
    std::string chapters_name;
    engine::Fixed gold;
    engine::Fixed soul;
    int32_t final_wave_time = 0;
    int32_t population_limit = 0;
    tolvi::Rows<ChanllengeVO> challenge_enemy;
    int32_t ready_time = 0;
    int32_t hero_transmit_cost = 0;
    std::vector<std::string> nav_mesh_key;
    std::vector<int32_t> wealth_warehouse_trigger;
    int32_t wave_gap_seconds = -1;
    engine::Fixed move_speed_multiplier = -1;
    engine::Fixed interval_multiplier = -1;
};

// A battle table in the shape that all modes share. A mode without one of these has an empty one.
struct BattleTable {
    std::string mode;  // for the log
    tolvi::OrderedMap<int32_t, BattleConfigVO> level_info;
    tolvi::Rows<SubSceneInfo> sub_scene;
    std::vector<std::vector<int32_t>> equipment_gacha_list;
    std::vector<engine::Fixed> correction_value;
    tolvi::Rows<DoPay> do_pay;
    tolvi::RowMap<int32_t, BattleConditionV2VO> battle_condition_v2;
    tolvi::RowMap<int32_t, SecretDictionTalentInBattleVO> secret_diction_talent;

    template <class Table>
    void InitData(const Table& table);
};

// What a battle asks the table of its mode, whichever it is:
//
//     const ModeBattleConfig& config = TowerBattleConfigManager::Instance();
class ModeBattleConfig {
  public:
    static constexpr int32_t highest_population_exp = 99999999;

    std::vector<int32_t> Levels() const { return Common().level_info.Keys(); }
    // Null, 0, -1 or empty when there is no such level.
    const BattleConfigVO* GetBattleConfigVO(int32_t battle_level) const;
    const std::vector<int32_t>& GetBackgroundMusic(int32_t battle_level) const;
    int32_t GetSubSceneCount(int32_t battle_level) const;
    int32_t DefaultMapSkinId(int32_t battle_level) const;
    const std::vector<std::string>& GetSubSceneName(int32_t battle_level, int32_t skin_index) const;
    engine::Fixed GetWaveMp(int32_t battle_level, int32_t wave) const;
    int32_t GetLowResourcesWave(int32_t battle_level) const;
    const ChanllengeVO* GetChanllengeConfigVO(int32_t battle_level, int32_t type) const;
    int32_t GetLevelGlow(int32_t battle_level, int32_t enemy_type, int32_t player_count) const;
    int32_t GetMakeEnemyFrame(int32_t battle_level) const;

    // The chances of blue, purple, orange and red heroes in the hero shop, in percent. Modes that correct
    // them do so by the number of orange heroes that the player's pool still has.
    std::vector<int32_t> GetHeroStep(int32_t battle_level, int32_t population_level,
                                     int32_t orange_num = 0) const;
    bool PoplationIsHighestLevel(int32_t battle_level, int32_t population_level) const;
    // An empty row in a mode without a population shop.
    const PopulationShop* GetPopulationShopDataByLevel(int32_t battle_level, int32_t population_level) const;
    const PopulationShop* GetFullPopulationLevelLimit(int32_t battle_level) const;

    // Equipment to draw from; `level` is a place in the list, not a battle level.
    const std::vector<int32_t>& GetGachaItemList(int32_t level) const;
    const std::vector<std::vector<int32_t>>& GetAllGachaItemList() const;
    // Null behind the last payment.
    const DoPay* GetDoPay(int32_t index) const;
    const BattleConditionV2VO* GetBattleConditionV2(int32_t id) const;
    const std::vector<int32_t>& GetSecretDictionTalentInBattleTriggers(int32_t skill_id) const;

  protected:
    ~ModeBattleConfig() = default;

    virtual const BattleTable& Common() const = 0;
};

// The manager of a mode's table, which adds what only that mode is asked.
template <class Manager, class Table>
class ModeBattleConfigManager : public tolvi::ManifestData<Manager, Table, BattleTable>,
                                public ModeBattleConfig {
  protected:
    const BattleTable& Common() const override { return this->Lookup(); }
};

}  // namespace game
