/*
 * Gives battle modes a manager each, with two ways into its data. Questions that all modes share
 * are answered by ModeBattleConfig from the BattleTable behind Common(), while the getters added
 * here mostly read the mode's own table through Data(). A getter that starts from a battle level
 * finds the row first and hands it to FieldOf, FieldOr, ItemAt or RowAt, so a missing row becomes
 * the getter's fallback without a test in each one. In raids, the phase getters all start from
 * GetPhaseBattleVO in the same way.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "config/managers/battles/battle_config.h"
#include "config/managers/lookup.h"
#include "config/records/raid.h"

// The battle tables of the modes. Lookups answer null, 0 or empty for what is not there, or as they tell.
namespace game {

// A mode with no questions of its own needs just an empty class. It passes itself as the first
// template argument, and the type of its table as the second.
class BossBattleConfigManager : public ModeBattleConfigManager<BossBattleConfigManager, BossBattleConfigVO> {
};
class BSYZBattleConfigManager : public ModeBattleConfigManager<BSYZBattleConfigManager, BSYZBattleConfigVO> {
};
class MgveBattleConfigManager : public ModeBattleConfigManager<MgveBattleConfigManager, MgveBattleConfigVO> {
};
class PrologueBattleConfigManager
    : public ModeBattleConfigManager<PrologueBattleConfigManager, PrologueBattleConfigVO> {};
class StoneBattleConfigManager
    : public ModeBattleConfigManager<StoneBattleConfigManager, StoneBattleConfigVO> {};
class StoryBattleConfigManager
    : public ModeBattleConfigManager<StoryBattleConfigManager, StoryBattleConfigVO> {};
class TowerBattleConfigManager
    : public ModeBattleConfigManager<TowerBattleConfigManager, TowerBattleConfigVO> {};
class YLQYBattleConfigManager : public ModeBattleConfigManager<YLQYBattleConfigManager, YLQYBattleConfigVO> {
};

// The level fields read here are not part of BattleConfigVO, so they come from the EndlessBattleVO
// rows rather than from GetBattleConfigVO.
class EndlessBattleConfigManager
    : public ModeBattleConfigManager<EndlessBattleConfigManager, EndlessBattleConfigVO> {
  public:
    // By level and wave, as "12_30".
    const SkipWaveInfo* GetSkipWaveInfo(std::string_view level_and_wave) const {
        // This map belongs to the whole table and is not the skip_wave list that each
        // BattleConfigVO has.
        return Data().skip_wave.Find(level_and_wave);
    }
    // Gives numbers, not rows; an EndlessRandomEventVO comes from GetRandomEventVO by its id.
    const std::vector<int32_t>& GetRandomEventVOs(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &EndlessBattleVO::random_events);
    }
    const tolvi::Rows<EndlessMapTriggerVO>& GetMapTriggers(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &EndlessBattleVO::endless_map_trigger);
    }
    const EndlessRandomEventVO* GetRandomEventVO(int32_t random_event_id) const {
        // Required is for ids that are expected to have a row, whereas Level() uses a plain Find.
        return Required(Data().endless_random_events, random_event_id);
    }
    // 4 for an unknown level.
    int32_t GetRoomPlayerNum(int32_t battle_level) const {
        return FieldOr(Level(battle_level), &EndlessBattleVO::room_player_num, 4);
    }
    // A reference, so copy the string if it has to outlive the table.
    const std::string& GetKeyName(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &EndlessBattleVO::key_name);
    }
    const std::string& GetMapDesc(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &EndlessBattleVO::map_desc);
    }

  private:
    const EndlessBattleVO* Level(int32_t battle_level) const { return Data().level_info.Find(battle_level); }
};

class GveBattleConfigManager : public ModeBattleConfigManager<GveBattleConfigManager, GveBattleConfigVO> {
  public:
    // The triggers are part of the shared shape, so this goes through GetBattleConfigVO and needs
    // no Level() of its own.
    const tolvi::Rows<GameEventTriggerVO>& GameEventTriggers(int32_t battle_level) const {
        return FieldOf(GetBattleConfigVO(battle_level), &BattleConfigVO::game_event_trigger);
    }
    const GameEventParamVO* GetEventParam(int32_t event_id) const {
        return Data().game_event_param.Find(event_id);
    }
};

// Fair matches have lists of their own next to the shared ones, and the caller picks by calling
// the fair getter.
class PvpBattleConfigManager : public ModeBattleConfigManager<PvpBattleConfigManager, PvpBattleConfigVO> {
  public:
    // Goes through NearestItem, not ItemAt as the gacha list does; the two are not interchangeable
    // for a level outside the list.
    int32_t GetExtraHP(int32_t final_damage_level) const {
        return NearestItem(Data().fair_hp_list, final_damage_level);
    }
    // As in GetGachaItemList, the level is a place in the list and not a battle level, but the
    // list is the fair one.
    const std::vector<int32_t>& GetFairGachaItemList(int32_t level) const {
        return ItemAt(Data().fair_equipment_gacha_list, level);
    }
    const std::vector<int32_t>& GetCrystalAttackInterval(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &PvpBattleVO::crystal_attack_interval);
    }
    const std::vector<int32_t>& GetCrystalAttack(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &PvpBattleVO::crystal_attack);
    }
    int32_t GetAngleAndDemonReadyTime(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &PvpBattleVO::angle_and_demon_ready_time);
    }
    int32_t GetAngleAndDemonWaveInterval(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &PvpBattleVO::angle_and_demon_wave_interval);
    }

  private:
    // Battle levels are looked up with Required here, while the endless and JSKP managers use a
    // plain Find.
    const PvpBattleVO* Level(int32_t battle_level) const { return Required(Data().level_info, battle_level); }
};

// Level data comes from the JSKPBattleVO rows, while enemies are in a map of their own with string
// ids, independent of the level.
class JSKPBattleConfigManager : public ModeBattleConfigManager<JSKPBattleConfigManager, JSKPBattleConfigVO> {
  public:
    // -1 for an unknown level.
    int32_t GetMakeEnemyInterval(int32_t battle_level, int32_t enemy_card_count) const;
    // Takes two steps: the level's list of doors, then the entry at door_index. For an unknown
    // level the first step gives an empty list, so the second finds nothing either.
    const std::vector<int32_t>& GetDoors(int32_t battle_level, int32_t door_index) const {
        return ItemAt(FieldOf(Level(battle_level), &JSKPBattleVO::make_enemy_door), door_index);
    }
    // 0 for an unknown level, so a loop over the doors then does nothing.
    int32_t GetMakeEnemyDoorLength(int32_t battle_level) const {
        return static_cast<int32_t>(FieldOf(Level(battle_level), &JSKPBattleVO::make_enemy_door).size());
    }
    const std::vector<int32_t>& GetMoraleVO(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::morale);
    }
    const std::vector<int32_t>& GetMoraleTrigger(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::morale_trigger);
    }
    // Phases count from 0: a level with three of them has rows at 0, 1 and 2, and GetPhaseVOLength
    // gives 3.
    const JSKPPhaseVO* GetPhaseVO(int32_t battle_level, int32_t phase_index) const {
        return RowAt(FieldOf(Level(battle_level), &JSKPBattleVO::phase_vo), phase_index);
    }
    int32_t GetPhaseVOLength(int32_t battle_level) const {
        return static_cast<int32_t>(FieldOf(Level(battle_level), &JSKPBattleVO::phase_vo).Count());
    }
    // 0 can mean an unknown level as well as a stored 0, so test it before dividing by it.
    int32_t GetTotalMorale(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::total_morale);
    }
    int32_t GetReduceMorale(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::reduce_morale);
    }
    int32_t GetReduceInterval(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::reduce_interval);
    }
    const JSKPEnemyBattleVO* GetBattleEnemyVO(std::string_view enemy_id) const {
        // The text and the id go along so that a missing enemy can be told by its id.
        return OrMissing(Data().enemy_info.Find(enemy_id), "jskp enemy_info 没有这个怪 ======== ", enemy_id);
    }
    // These are the keys of enemy_info, so GetBattleEnemyVO finds a row for each of them.
    const std::vector<std::string>& GetBattleEnemys() const { return Data().enemy_info.Keys(); }
    const std::vector<std::vector<int32_t>>& GetBattleHeros(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::battle_heros);
    }
    const std::vector<std::vector<int32_t>>& GetTargetDitai(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::target_ditai);
    }
    // A list in this mode, unlike the single hp of BattleConfigVO.
    const std::vector<int32_t>& GetCityHp(int32_t battle_level) const {
        return FieldOf(Level(battle_level), &JSKPBattleVO::hp);
    }

  private:
    // Null for an unknown level. FieldOf turns that into 0 or empty, and GetMakeEnemyInterval
    // tests for it to answer -1.
    const JSKPBattleVO* Level(int32_t battle_level) const { return Data().level_info.Find(battle_level); }
};

// Some getters read lists or rows of the whole table, and others the data of one phase, which only
// level, phase id and difficulty together identify.
class RaidBattleConfigManager : public ModeBattleConfigManager<RaidBattleConfigManager, RaidBattleConfigVO> {
  public:
    const RaidHykesConfigVO* GetRaidHykesConfigVO(int32_t hykes_id) const {
        return OrMissing(Data().raid_hykes.Find(hykes_id), "hykes_id   ====== ", hykes_id);
    }
    // This and the next three getters hand out whole lists by reference; they depend on no level,
    // and checking an index into them is up to the caller.
    const std::vector<int32_t>& GetRefreshTaskGold() const { return Data().refresh_task_gold; }
    const std::vector<std::vector<int32_t>>& GetEnemyHykes() const { return Data().l4p3_enemy_hykes; }
    const std::vector<std::vector<int32_t>>& GetBuffHykes() const { return Data().l4p3_buff_hykes; }
    const std::vector<int32_t>& GetCompassMultiple() const { return Data().compass_multiple; }
    // Keep the result as a BigInt in calculations, since it need not fit into an int32_t.
    const engine::BigInt& Getl3p2_dragon_hp(int32_t index) const {
        return NearestItem(Data().l3p2_dragon_hp, index);
    }
    // The Try getters use a plain Find without a message, so null is an ordinary answer here,
    // unlike in GetRaidHykesConfigVO.
    const RaidAuthenticatingObjectVO* TryGetAuthenticatingObjectVO(int32_t id) const {
        return Data().authenticating_object.Find(id);
    }
    const RaidArrowheadVO* TryGetArrowheadVO(int32_t id) const { return Data().arrowhead.Find(id); }

    const PhaseBattleVO* GetPhaseBattleVO(int32_t level, int32_t phase_id, int32_t difficulty) const;
    // Empty for an unknown phase, and GetBossCloneBuffByElapsedFrames makes an empty map of that.
    const tolvi::Rows<BossDebuffVO>& GetBossDebuffVOs(int32_t level, int32_t phase_id,
                                                      int32_t difficulty) const {
        return FieldOf(GetPhaseBattleVO(level, phase_id, difficulty), &PhaseBattleVO::boss_debuff);
    }
    // Searches for the phase again on each call; to walk through all debuffs, call
    // GetBossDebuffVOs once instead. The index starts at 0.
    const BossDebuffVO* GetBossDebuffVO(int32_t level, int32_t phase_id, int32_t difficulty,
                                        int32_t index) const {
        return RowAt(GetBossDebuffVOs(level, phase_id, difficulty), index);
    }
    int32_t GetCannonReadyChooseTime(int32_t level, int32_t phase_id, int32_t difficulty) const;
    // An empty id can come from an unknown phase as well as from an index outside boss_enemy.
    const std::string& GetCannonReadyEnemyConfigIDByIndex(int32_t level, int32_t phase_id, int32_t difficulty,
                                                          int32_t index) const {
        return ItemAt(FieldOf(GetPhaseBattleVO(level, phase_id, difficulty), &PhaseBattleVO::boss_enemy),
                      index);
    }
    // The buffs of a boss's clone by trigger type: one more debuff counts every 30 seconds.
    static std::map<int32_t, int32_t> GetBossCloneBuffByElapsedFrames(
        int32_t elapsed_frames, const tolvi::Rows<BossDebuffVO>& boss_debuffs);

    // Reports nothing for an unknown id, and GetRaidInGameTaskCandidates relies on the null to
    // leave such ids out.
    const RaidTaskConfigVO* GetRaidInGameTaskConfigVO(int32_t task_id) const {
        return Data().raid_in_game_task.Find(task_id);
    }
    // A task that is in the pool twice is here twice.
    std::vector<const RaidTaskConfigVO*> GetRaidInGameTaskCandidates(const std::vector<int32_t>& pool_ids,
                                                                     int32_t exclude_task_id) const;
};

}  // namespace game
