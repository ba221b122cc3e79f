#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/enemies.h"

namespace game {

// What the battle needs to make a summoned soldier, ready to be copied.
struct SummonSoliderConfigData {
    std::string summon_config_id;
    engine::Fixed attack_speed;
    engine::Fixed attack_range;
    std::vector<int32_t> skill_id;
    bool is_near_attack_mode = false;
    engine::Fixed move_speed;
    engine::Fixed size;
    int32_t life_time = 0;
    std::string bullet_id;
    engine::Fixed bullet_offset_y;
    int32_t attack_hit_sfx = 0;
    bool is_resist_enemy = false;
    int32_t behavior_id = 0;
    int32_t hp = 0;
    engine::Fixed critical_rate;
};

struct EnemyIndex {
    tolvi::OrderedMap<std::string, SummonSoliderConfigData> sumon_soldier_config_data_list;

    void InitData(const EnemyConfigVO& table);
};

// Enemies and summoned units. Lookups answer null, 0 or empty for what is not there.
class EnemyConfigManager : public tolvi::ManifestData<EnemyConfigManager, EnemyConfigVO, EnemyIndex> {
  public:
    const SummonActorVO* GetSummonActorVO(std::string_view summon_id) const {
        return Data().summon_info.Find(summon_id);
    }
    std::vector<const SummonActorVO*> GetAllECSSummonSoliderConfig() const {
        return AllRows(Data().summon_info);
    }
    const SummonSoliderConfigData* GetECSSummonSoliderConfig(std::string_view summon_id) const {
        return OrMissing(Lookup().sumon_soldier_config_data_list.Find(summon_id), "no summoned soldier ",
                         summon_id);
    }
    const tolvi::Rows<SummonSkillVO>& GetSummonSkillConfig() const { return Data().summon_skill; }
    // By its place in the table.
    const std::string& GetEnemyIdBySummonConfigId(int32_t summon_index) const {
        return FieldOf(Required(Data().enemy_summon_info, summon_index), &EnemySummonVO::enemy_id);
    }

    // By model.
    const EnemyPrefabVO* GetEnemyPrefabVO(std::string_view prefab) const {
        return Data().enemy_prefab.Find(prefab);
    }
    const tolvi::RowMap<std::string, EnemyPrefabVO>& GetEnemyPrefabs() const { return Data().enemy_prefab; }
    int32_t GetEnemyLable(std::string_view prefab) const {
        return FieldOf(GetEnemyPrefabVO(prefab), &EnemyPrefabVO::enemy_label);
    }
    const BattleEnemyInfoVO* GetEnemyInfoVO(int32_t id) const { return Data().battle_enemy_info.Find(id); }
    // In percent, for an enemy that is so many levels above the hero.
    int32_t GetLevelDiffReduceDamage(int32_t level_difference) const {
        return NearestItem(Data().level_diff_reduce_damage, level_difference);
    }
};

}  // namespace game
