/*
 * Gives the lobby its levels and rewards, with one manager per mode over a table of its own. Modes
 * that look rows up by a level field use an index filled by InitData or a search; others take the
 * level as a position counted from 1. The same level number therefore means different rows in
 * different managers. What comes back points into the loaded tables and must not be changed or
 * kept beyond them.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/mode_campaigns.h"

// The levels that players choose in the lobby, and the rewards around them, for each mode; the endless mode
// and PVP have files of their own. Lookups answer null or empty for what is not there, or as they tell.
namespace game {

// Pointers into the table that InitData read, so both must live equally long.
struct LevelCampaignIndex {
    RowIndex<int32_t, LevelInfo> level_info_dict;                      // by level; the last one counts
    RowGroups<int32_t, FinalDamageRewardInfo> final_damage_award_dic;  // by level
    RowGroups<int32_t, SecretDictionTalentUp> secret_talent_dic;       // by type

    void InitData(const LevelCampaignConfigVO& table);
};

// The co-operative mode, and the star map of talents.
class LevelCampaignConfigManager
    : public tolvi::ManifestData<LevelCampaignConfigManager, LevelCampaignConfigVO, LevelCampaignIndex> {
  public:
    // Null for an unknown level; getChapterByLevel turns that into -1.
    const LevelInfo* GetLevelInfo(int32_t room_level) const {
        return Find(Lookup().level_info_dict, room_level);
    }
    // Rows as they stand in the table, so a level that occurs twice appears twice here, though
    // GetLevelInfo finds only the last.
    const tolvi::Rows<LevelInfo>& GetLevelInfos() const { return Data().level_info; }
    // -1 for an unknown level.
    int32_t getChapterByLevel(int32_t lv) const { return FieldOr(GetLevelInfo(lv), &LevelInfo::chapter, -1); }
    // Goes through Required, so it is meant for levels that exist; use GetLevelInfo to test one
    // first.
    const std::string& GetRecommondBattleArraysPrefab(int32_t battle_level) const {
        return FieldOf(Required(Lookup().level_info_dict, battle_level),
                       &LevelInfo::recommond_battle_arrays_prefab);
    }
    const BattleFounctionVO* GetBattleFunctionByID(int32_t id) const {
        return Data().battlefunction.Find(id);
    }

    // Null for a level without rewards, even if GetLevelInfo knows the level.
    const StageReward* GetStageRewardList(int32_t room_level) const {
        return Data().stage_map_reward_list.Find(room_level);
    }
    // Takes a text id, not a level.
    const StageRewardInfo* GetStageRewardInfo(std::string_view reward_id) const {
        return Data().stage_reward_info.Find(reward_id);
    }
    // One level can have several rewards; they keep the shared vector made at load.
    const std::vector<const FinalDamageRewardInfo*>& GetFinalDamageAward(int32_t level) const {
        return FindAll(Lookup().final_damage_award_dic, level);
    }
    // The getter below reads a second table with rows of the same type; the two are not merged.
    const tolvi::Rows<SeasonRankAward>& GetSeasonRankAward() const { return Data().season_rank_award; }
    const tolvi::Rows<SeasonRankAward>& GetSeasonRankAwardMore() const {
        return Data().season_rank_award_more;
    }
    const tolvi::Rows<AssistReward>& GetAssistreward() const { return Data().assist_reward; }

    // Looks at index alone, whatever the type. If types 1 and 2 both have an index 1, the row that
    // stands first is found; GetStarMapInfoByIndex tells them apart.
    const SecretDictionTalentUp* GetEndlessBookInfoByIndex(int32_t index) const {
        return FirstWhere(Data().secret_diction_talent_up, &SecretDictionTalentUp::index, index);
    }
    // The id is compared with skill_id. As above, the type is not looked at.
    const SecretDictionTalentUp* GetEndlessBookInfoById(int32_t id) const {
        return FirstWhere(Data().secret_diction_talent_up, &SecretDictionTalentUp::skill_id, id);
    }
    // Grouped at load, so no search is needed for a whole type.
    const std::vector<const SecretDictionTalentUp*>& GetStarMapInfosByType(int32_t type) const {
        return FindAll(Lookup().secret_talent_dic, type);
    }
    // Type and skill_id must both match; a skill under another type gives null.
    const SecretDictionTalentUp* GetStarMapInfoById(int32_t type, int32_t id) const {
        return FirstWhere(Data().secret_diction_talent_up, &SecretDictionTalentUp::type, type,
                          &SecretDictionTalentUp::skill_id, id);
    }
    // An index is only looked for within its type, so types may number their talents alike.
    const SecretDictionTalentUp* GetStarMapInfoByIndex(int32_t type, int32_t index) const {
        return FirstWhere(Data().secret_diction_talent_up, &SecretDictionTalentUp::type, type,
                          &SecretDictionTalentUp::index, index);
    }
    // Null for an unknown task; the ids are the keys of GetStarMapTask.
    const TalentTaskVO* GetStarMapTaskInfo(int32_t task_id) const { return Data().talent_task.Find(task_id); }
    const tolvi::RowMap<int32_t, TalentTaskVO>& GetStarMapTask() const { return Data().talent_task; }
    // Asked by talent type, like GetStarMapTalentEffectVO, but from a table of its own, so a type
    // can be present in one and absent from the other.
    const TalentTypeInitVO* GetTalentTypeInitVO(int32_t type) const {
        return Data().talent_type_init.Find(type);
    }
    const TalentEffectVO* GetStarMapTalentEffectVO(int32_t type) const {
        return Data().talent_effect.Find(type);
    }
    // Rows by position; the caller has to match them to levels.
    const tolvi::Rows<EndlessSecretDictionaryTalentUpLevelVO>& GetTalentUpLevelVO() const {
        return Data().talent_skill_uplevel;
    }

    const tolvi::Rows<FormulaPoolVO>& GetFormulaPool() const { return Data().formula_pool; }
    int32_t GetWeekChallengeCount() const { return Data().week_challenge_count; }
    int32_t GetTestMapOpen() const { return Data().testmap_open; }
};

// The same rule as in LevelCampaignIndex, for rows of another type.
struct PrologueLevelCampaignIndex {
    RowIndex<int32_t, PrologueLevelInfo> level_info_dict;  // by level; the last one counts

    void InitData(const PrologueLevelCampaignConfigVO& table);
};

// The levels of the single prologue, with rewards and battle functions in a table apart from the
// co-operative one. An id or level from LevelCampaignConfigManager need not exist here.
class SinglePrologueLevelCampaignConfigManager
    : public tolvi::ManifestData<SinglePrologueLevelCampaignConfigManager, PrologueLevelCampaignConfigVO,
                                 PrologueLevelCampaignIndex> {
  public:
    // Null for an unknown level.
    const PrologueLevelInfo* GetLevelInfo(int32_t room_level) const {
        return Find(Lookup().level_info_dict, room_level);
    }
    // By level; the entries of stage_reward_info are found by text id in GetStageRewardInfo.
    const StageReward* GetStageRewardList(int32_t room_level) const {
        return Data().stage_map_reward_list.Find(room_level);
    }
    const StageRewardInfo* GetStageRewardInfo(std::string_view reward_id) const {
        return Data().stage_reward_info.Find(reward_id);
    }
    const BattleFounctionVO* GetBattleFunctionByID(int32_t id) const {
        return Data().battlefunction.Find(id);
    }
};

// Holds pointers to the boss rows of the table.
struct MGveLevelCampaignIndex {
    RowIndex<int32_t, BossDetailsVo> boss_dict;  // by battle level

    void InitData(const MGveLevelCampaignConfigVO& table);
};

// Levels, bosses and rewards of this mode. Levels are searched in the table, bosses through the
// index.
class MGveLevelCampaignConfigManager
    : public tolvi::ManifestData<MGveLevelCampaignConfigManager, MGveLevelCampaignConfigVO,
                                 MGveLevelCampaignIndex> {
  public:
    const tolvi::Rows<MGveLevelInfo>& GetLevelInfos() const { return Data().level_info; }
    // The first one of this level.
    const MGveLevelInfo* GetLevelInfo(int32_t room_level) const {
        return FirstWhere(Data().level_info, &MGveLevelInfo::level, room_level);
    }
    // Takes a battle level, not the room level that GetLevelInfo wants. Null without a boss.
    const BossDetailsVo* GetBossInfoVo(int32_t battle_level) const {
        return Find(Lookup().boss_dict, battle_level);
    }
    const tolvi::Rows<MGveWaveRewardVO>& GetWaveRewards() const { return Data().wave_reward; }
    // The index counts from 0 and matches the position in GetWaveRewards.
    const MGveWaveRewardVO* GetWaveReward(int32_t index) const { return Required(Data().wave_reward, index); }
    // Rewards for ranks on one server; those across servers have a table and a row type of their
    // own below.
    const tolvi::Rows<MGveRankRewardVO>& GetCurrentServerRewards() const {
        return Data().current_server_reward;
    }
    const tolvi::Rows<MGVEFullServerRewardVO>& GetFullServerRewards() const {
        return Data().full_server_reward;
    }
};

// In the modes below, level n is the nth row of the table, whatever the row says.
class BSYZLevelCampaignConfigManager
    : public tolvi::ManifestData<BSYZLevelCampaignConfigManager, BSYZLevelCampaignConfigVO> {
  public:
    const tolvi::Rows<BSYZLevelInfo>& GetLevelInfos() const { return Data().level_info; }
    // Level 1 is row 0. Level 0 asks for row -1, which is outside of the table and gives null.
    const BSYZLevelInfo* GetLevelInfo(int32_t level) const { return RowAt(Data().level_info, level - 1); }
};

// Offers whole tables only, so callers pick the row by position themselves.
class JSKPLevelCampaignConfigManager
    : public tolvi::ManifestData<JSKPLevelCampaignConfigManager, JSKPLevelCampaignConfigVO> {
  public:
    const tolvi::Rows<JSKPLevelInfo>& GetLevelInfos() const { return Data().level_info; }
    const tolvi::Rows<JSKPMonsterInfo>& GetMonsterInfos() const { return Data().monster; }
};

class StoryLevelCampaignConfigManager
    : public tolvi::ManifestData<StoryLevelCampaignConfigManager, StoryLevelCampaignConfigVO> {
  public:
    const tolvi::Rows<StoryLevelInfo>& GetLevelInfos() const { return Data().level_info; }
    // The level field of the row is not checked, so the order of the rows decides which level is
    // which.
    const StoryLevelInfo* GetLevelInfo(int32_t room_level) const {
        return RowAt(Data().level_info, room_level - 1);
    }
    // By the key of the enemy table, not by position as for levels. Null for an unknown id.
    const StoryEnemyVO* GetEnemyInfo(int32_t id) const { return Data().enemyinfo.Find(id); }
};

class YLQYLevelCampaignConfigManager
    : public tolvi::ManifestData<YLQYLevelCampaignConfigManager, YLQYLevelCampaignConfigVO> {
  public:
    const tolvi::Rows<YLQYLevelInfo>& GetLevelInfos() const { return Data().level_info; }
    // With 10 rows, levels 1 to 10 give a row and 11 gives null.
    const YLQYLevelInfo* GetLevelInfo(int32_t level) const { return RowAt(Data().level_info, level - 1); }
};

}  // namespace game
