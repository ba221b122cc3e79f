/*
 * Serves the tables of the endless mode to the lobby. Tables with a key of their own are asked
 * directly, while rows found by another field go through EndlessLevelCampaignIndex, which is
 * filled from the same table. A few lookups by level or by two fields search the rows at each
 * call. The results point into the loaded data and are read-only.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/endless.h"

namespace game {

// Holds pointers into the table, not copies, so it must not outlive the table that InitData was
// given.
struct EndlessLevelCampaignIndex {
    RowIndex<int32_t, EndlessLevelInfo> level_info_dict;  // by level; the last one counts
    RowGroups<int32_t, AlchemyEquipConfigVo> alchemy_quality_dict;
    RowIndex<int32_t, AlchemyEquipConfigVo> alchemy_equip_level_dict;  // by value; the first one counts
    RowIndex<int32_t, EndlessKeyInfo> endless_key_dict;                // by id; the last one counts
    RowIndex<int32_t, EndlessKeyAttributeRandomPool> endless_key_attribute_dict;  // by key; the same

    void InitData(const EndlessLevelCampaignConfigVO& table);
};

// The endless mode in the lobby: levels and mainland, alchemy equipment, keys, the book of enemies. Lookups
// answer null or empty for what is not there, or as they tell.
class EndlessLevelCampaignConfigManager
    : public tolvi::ManifestData<EndlessLevelCampaignConfigManager, EndlessLevelCampaignConfigVO,
                                 EndlessLevelCampaignIndex> {
  public:
    // Null for an unknown level, so callers can use it to test whether a level exists.
    const EndlessLevelInfo* GetLevelInfo(int32_t room_level) const {
        return Find(Lookup().level_info_dict, room_level);
    }
    const tolvi::Rows<EndlessLevelInfo>& GetLevelInfos() const { return Data().level_info; }
    // Uses the same map as GetLevelInfo but through Required, so it is meant for levels that are
    // known to exist.
    const std::string& GetRecommondBattleArraysPrefab(int32_t battle_level) const {
        return FieldOf(Required(Lookup().level_info_dict, battle_level),
                       &EndlessLevelInfo::recommond_battle_arrays_prefab);
    }
    // The endless level that a battle level belongs to; -1 without one.
    int32_t GetBattleToLevel(int32_t battle_level) const;
    // By the key of the reward table, which is separate from the level rows: a level can exist
    // without rewards.
    const StageReward* GetStageRewardList(int32_t room_level) const {
        return Data().stage_map_reward_list.Find(room_level);
    }
    // Reward ids are text here, unlike the room levels above.
    const StageRewardInfo* GetStageRewardInfo(std::string_view reward_id) const {
        return Data().stage_reward_info.Find(reward_id);
    }
    const tolvi::Rows<EndlessMainlandLevelVO>& GetEndlessMainlandLevels() const {
        return Data().endless_mainland_level;
    }
    // Both fields must match. The arguments come in the opposite order to the conditions: id is
    // compared with level_id, level with mainland_level.
    const EndlessMainlandLevelVO* GetEndlessMainlandLevelVOByID(int32_t id, int32_t level) const {
        return FirstWhere(Data().endless_mainland_level, &EndlessMainlandLevelVO::mainland_level, level,
                          &EndlessMainlandLevelVO::level_id, id);
    }
    // The id is the key of the tujian table.
    const EndlessBookConfigVO* GetEndlessIllustratedByID(int32_t id) const { return Data().tujian.Find(id); }

    const AlchemyEquipConfigVo* GetAlchemyInfo(int32_t id) const {
        return Data().alchemy_equip_config.Find(id);
    }
    // A new vector at each call; GetAlchemyInfoListByQuality gives a reference to a group made at
    // load.
    std::vector<const AlchemyEquipConfigVo*> GetAlchemyInfoList() const {
        return AllRows(Data().alchemy_equip_config);
    }
    const std::vector<const AlchemyEquipConfigVo*>& GetAlchemyInfoListByQuality(int32_t quality) const {
        return FindAll(Lookup().alchemy_quality_dict, quality);
    }
    // The level is compared with the value field of the equipment. Of several rows with one value,
    // the first in the table is found.
    const AlchemyEquipConfigVo* GetAlchemyInfoByLevel(int32_t level) const {
        return Find(Lookup().alchemy_equip_level_dict, level);
    }
    // Level n stands at position n - 1, as GetAlchemyLevelInfo shows.
    const tolvi::Rows<AlchemyLevelConfigVo>& GetAlchemyLevelInfos() const { return Data().alchemy_level; }
    // From level 1.
    const AlchemyLevelConfigVo* GetAlchemyLevelInfo(int32_t level) const {
        return Required(Data().alchemy_level, level - 1);
    }

    const tolvi::Rows<EndlessKeyInfo>& GetKeyInfos() const { return Data().key_info; }
    // By id through the index, where the last row of a repeated id counts. The lookup by level
    // below takes the first row instead.
    const EndlessKeyInfo* TryGetEndlessKeyVO(int32_t id) const { return Find(Lookup().endless_key_dict, id); }
    // Several keys can share a level; this gives the first in the table, or null.
    const EndlessKeyInfo* GetEndlessKeyVOByColorLevel(int32_t level) const {
        return FirstWhere(Data().key_info, &EndlessKeyInfo::level, level);
    }
    // Buffs and debuffs have separate tables, so an id is only good for the one it came from.
    const EndlessKeyBuffPool* TryGetEndlessKeyBuffVO(int32_t id) const {
        return Data().key_buff_pool.Find(id);
    }
    const EndlessKeyDebuffPool* TryGetEndlessKeyDeBuffVO(int32_t id) const {
        return Data().key_debuff_pool.Find(id);
    }
    // Takes the id of the key, not of the attribute row: the index is built on item_key_id.
    const EndlessKeyAttributeRandomPool* TryGetEndlessKeyAttributeVO(int32_t key_id) const {
        return Find(Lookup().endless_key_attribute_dict, key_id);
    }
    // Ids for TryGetEndlessKeyBuffVO; those of the list below belong to TryGetEndlessKeyDeBuffVO.
    const std::vector<int32_t>& GetEndlessKeyBuffList() const { return Data().key_buff_pool.Keys(); }
    const std::vector<int32_t>& GetEndlessKeyDeBuffList() const { return Data().key_debuff_pool.Keys(); }
    int32_t GetEndlessKeyCompoundNum() const { return Data().key_compound_aum; }
    int32_t GetSellRatio() const { return Data().user_sell_price_ratio; }
    int32_t GetSellItemID() const { return Data().sell_price_item; }
    int32_t GetSercetMaxStoneLevel() const { return Data().max_slate_level; }
    int32_t GetUseKeyTimes() const { return Data().use_key_times; }
};

}  // namespace game
