/*
 * Serves the tower's ways, battles, events, shops and rewards. The ways for one player come
 * straight from the table, those for a team from the index, where they were copied into the same
 * record type, so callers can treat both alike. Ways are picked by the place of the difficulty and
 * then by chapter; the other lookups go by key, by row or by comparing fields. Results point into
 * the table or the index and are not the caller's to change.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/tower.h"

namespace game {

struct TowerIndex {
    // The ways of a team have a record of their own in the table, with the same fields.
    std::vector<tolvi::Rows<TowerNextStepPathVO>> team_next_step_path;

    // Expects an empty index. A second run would add further lists behind the first ones, where no
    // valid difficulty reaches them.
    void InitData(const TowerConfigVO& table);
};

// The tower: its floors, what waits on them, and what it brings. Difficulties are 1 easy, 2 normal, 3 hard.
class TowerConfigManager : public tolvi::ManifestData<TowerConfigManager, TowerConfigVO, TowerIndex> {
  public:
    // The nodes of a chapter, and where each leads.
    std::vector<const TowerNextStepPathVO*> GetTowerNextStepPath(int32_t difficulty, int32_t chapter) const {
        // Lists count from 0 and difficulties from 1, so hard, which is 3, reads list 2. The
        // vector is new at each call, but the nodes it points to stay in the table.
        return AllWhere(ItemAt(Data().next_step_path, difficulty - 1), &TowerNextStepPathVO::chapter,
                        chapter);
    }
    std::vector<const TowerNextStepPathVO*> GetTeamTowerNextStepPath(int32_t difficulty,
                                                                     int32_t chapter) const {
        // The same shift, but on the copies in the index; these nodes are other objects than the
        // rows of double_next_step_path, so addresses cannot be compared with those.
        return AllWhere(ItemAt(Lookup().team_next_step_path, difficulty - 1), &TowerNextStepPathVO::chapter,
                        chapter);
    }
    // Here the difficulty is a key and is passed on without a shift, unlike in the two methods
    // above.
    const TowerDifficultyInfoVO* GetTowerDifficultyVO(int32_t difficulty) const {
        return Data().difficulty_info.Find(difficulty);
    }
    const std::vector<int32_t>& GetDifficultList() const { return Data().difficulty_info.Keys(); }

    // Looks for exactly this level; use GetBattleLevel first when only the experience is known.
    const TowerBattleExp* GetBattleExpVO(int32_t level) const {
        return FirstWhere(Data().battle_exp, &TowerBattleExp::battle_level, level);
    }
    // 1 below the first threshold.
    int32_t GetBattleLevel(int32_t exp) const;

    // An id counts only together with its type, so both must match.
    const TowerDescriptionsVO* GetDescriptionsVO(int32_t type, int32_t id) const {
        return FirstWhere(Data().descriptions, &TowerDescriptionsVO::type, type, &TowerDescriptionsVO::id,
                          id);
    }
    // From 1.
    const TowerCollectionsVO* GetCollectConfig(int32_t id) const { return RowAt(Data().collections, id - 1); }
    // In the order of the rows: place 0 holds what GetCollectConfig returns for id 1.
    const tolvi::Rows<TowerCollectionsVO>& GetCollectConfigs() const { return Data().collections; }
    const TowerShopConfig* GetShopConfig(int32_t id) const { return Data().shop_config.Find(id); }
    const TowerLevelTypeConfigVO* GetLevelTypeConfigVO(int32_t type) const {
        return Data().level_type_config.Find(type);
    }
    const TowerEventInfoVO* GetEventInfoVO(int32_t event_id) const {
        return Data().event_info.Find(event_id);
    }
    const TowerGambleInfoVO* GetGambleInfoVO(int32_t gamble_id) const {
        return Data().gamble_info.Find(gamble_id);
    }
    const TowerChooseHeroVO* GetChooseHero(int32_t id) const { return Data().choose_hero.Find(id); }
    // The colour is the key, as in GetHeroConvertVO, but the two tables are separate and need not
    // cover the same colours.
    const TowerRecruitCostVO* GetRecruitCostVO(int32_t colour) const {
        return Data().recruit_cost.Find(colour);
    }
    const TowerHeroConvertVO* GetHeroConvertVO(int32_t colour) const {
        return Data().hero_convert.Find(colour);
    }
    const TowerRotateBuffVO* GetRotateBuffVO(int32_t buff_id) const {
        return Data().rotate_buff.Find(buff_id);
    }

    // Gives the ids only; GetExchangeShopVO leads from each to its shop.
    const std::vector<int32_t>& GetExchangeShops() const { return Data().exchange_shop.Keys(); }
    const TowerExchangeShopVO* GetExchangeShopVO(int32_t id) const { return Data().exchange_shop.Find(id); }
    // 1 alone, 2 in a team.
    int32_t GetChallengeNum(int32_t type) const {
        // The type is looked up as a key, so the order of the rows does not matter.
        return FieldOf(Data().challenge_count.Find(type), &TowerChallengeCountVO::num);
    }
    const TowerScoreInfoVO* GetScoreInfoVO(int32_t type) const { return Data().score_info.Find(type); }
    // Score rewards and rank rewards are handed out as whole lists; choosing the row that applies
    // is left to the caller.
    const tolvi::Rows<TowerScoreRewardVO>& GetScoreReward() const { return Data().score_reward; }
    const tolvi::Rows<TowerRankRewardVO>& GetRankRewards() const { return Data().rank_reward; }
};

}  // namespace game
