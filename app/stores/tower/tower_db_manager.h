#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/store.h"
#include "app/stores/tower/tower_events.h"
#include "app/stores/tower/tower_heroes.h"
#include "base/ordered_map.h"
#include "net/messages/tower_records.h"

namespace game {

// What a node of the tower can be.
enum class TowerLevelType : int32_t {
    battle_simple = 1,
    battle_normal = 2,
    battle_hard = 3,
    events = 4,
    shop = 5,
    gamble = 6,
    options_event = 7,
    special_event = 8
};

// What waits on the current node. Only the part that belongs to its type is up to date.
class TowerCurrentEvent : public S2C_TowerCurrentEvent {
  public:
    void UpdateEvent(const S2C_TowerCurrentEvent& event);

    TowerLevelType Type() const { return static_cast<TowerLevelType>(event_type); }
    // One of those where the player chooses one of several options.
    bool HasOptions() const {
        return Type() == TowerLevelType::events || Type() == TowerLevelType::options_event ||
               Type() == TowerLevelType::special_event;
    }
    bool IsBattle() const { return event_type >= 1 && event_type <= 3; }
    // The one that is still to be fought, or whose reward waits; null without.
    const S2C_TowerBattleEvent* Battle() const;
};

// A climb of the tower. The server owns it: each answer changes a part.
class TowerInfo {
  public:
    void UpdateInfo(const S2C_TowerInfo& info, bool is_team);
    void Clear();

    void UpdateBuffs(const std::vector<int32_t>& ids) { buffs = ids; }
    void UpdateInitRecruit(const std::vector<int32_t>& ids) { init_recruit_ids = ids; }
    void UpdateStartBuffs(const std::vector<int32_t>& ids) { start_buffs = ids; }
    void UpdateBattleArray(const std::vector<int32_t>& ids) { battle_array = ids; }
    void UpdateHeroSubstitutionTimes(const tolvi::OrderedMap<int32_t, int32_t>& times) {
        hero_substitution_times = times;
    }
    void UpdateRecruitLabelToTimes(const tolvi::OrderedMap<int32_t, int32_t>& times) {
        recruit_label_to_times = times;
    }
    void UpdateAllStepEvent(const tolvi::OrderedMap<int32_t, S2C_TowerChapterAllStepEvents>& events) {
        all_step_events = events;
    }
    void UpdateStepChooseHistory(const tolvi::OrderedMap<int32_t, S2C_IntArrHolder>& history) {
        step_choose_history = history;
    }
    void UpdateChooseHeros(const tolvi::OrderedMap<int32_t, S2C_TowerHeroInfo>& heroes,
                           bool is_clear = false);
    void UpdateOwnedHeros(const tolvi::OrderedMap<int32_t, S2C_TowerOwnedHeroInfo>& heroes);
    void UpdateCollect(const std::vector<S2C_TowerCollectionInfo>& collections);
    void UpdateEquips(const tolvi::OrderedMap<int32_t, int32_t>& counts);
    void UpdateEquipWear(const S2C_TowerEquipsSync& equipment);
    // Tells the player what is new, and then all who show it.
    void UpdateTowerResource(const S2C_TowerResources& resources);
    // Before that, with the same: tells the player what gold, souls and health he has won or lost.
    void CheckResourceChange(const S2C_TowerResources& resources) const;
    // Where the player has come to.
    void UpdatePath(const S2C_TowerChoosePathResult& path);
    void UpdateNextStepEvent(const tolvi::OrderedMap<int32_t, int32_t>& events);
    void UpdateNextChapterStateEvent(int32_t chapter, const tolvi::OrderedMap<int32_t, int32_t>& events);
    void UpdateRecruit(const S2C_RecruitResult& result);
    void UpdateSubstitution(const S2C_TowerHeroSubstitution& result);
    void UpdateOptions(const S2C_TowerOptionsEventResult& result);
    void UpdateGamble(const S2C_GambleResult& result);

    // Types by node; empty for a chapter that nobody has seen.
    const tolvi::OrderedMap<int32_t, int32_t>& GetAllStepEvent(int32_t chapter) const;
    const tolvi::OrderedMap<int32_t, int32_t>& GetAllStepEvent() const { return GetAllStepEvent(chapter); }
    // The nodes that were chosen, in order.
    const std::vector<int32_t>& GetStepChooseHistory(int32_t chapter) const;
    const std::vector<int32_t>& GetStepChooseHistory() const { return GetStepChooseHistory(chapter); }

    const TowerHeroInfo* GetHeroInfo(int32_t hero) const { return choosed_heroes.Find(hero); }
    // Of one that the climb has never seen: as he is at first.
    TowerOwnedHeroInfo GetOwnedHeroInfo(int32_t hero) const;
    static TowerOwnedHeroInfo GetInitHeroInfo(int32_t hero);
    int32_t GetHeroLevel(int32_t hero) const;
    const TowerHeroSoulInfoItem* GetHeroSoulInfo(int32_t hero, int32_t slot) const;
    bool GetHeroSoulInfo(int32_t hero, TowerHeroSoulInfo& soul) const;
    const TowerHeroAccessoryWearInfo* GetHeroAccessoryWearInfo(int32_t skin) const;
    int32_t GetCollectShopBuyDiscount() const;  // percent
    // Nobody pays with his last health.
    bool CanPay(TowerResourceType resource, int32_t amount) const;

    static void AddItem(TowerItemType type, int32_t id, int32_t count);

    std::vector<int32_t> buffs, init_recruit_ids, start_buffs, battle_array;
    std::vector<int32_t> collects;
    tolvi::OrderedMap<int32_t, S2C_TowerChapterAllStepEvents> all_step_events;
    tolvi::OrderedMap<int32_t, S2C_IntArrHolder> step_choose_history;
    tolvi::OrderedMap<int32_t, int32_t> hero_substitution_times;  // left, by colour
    tolvi::OrderedMap<int32_t, int32_t> recruit_label_to_times;   // heroes to recruit now, by kind
    tolvi::OrderedMap<int32_t, TowerHeroInfo> choosed_heroes;
    tolvi::OrderedMap<int32_t, TowerOwnedHeroInfo> owned_heroes;
    tolvi::OrderedMap<int32_t, int32_t> equips;  // count by id
    std::vector<int32_t> equipment_backpack;     // the same, piece by piece
    TowerCurrentEvent current_event;
    int32_t exp = 0, difficulty = 0, chapter_level = 0, chapter = 0, hp = 0, soul = 0, gold = 0, level = 0;
    bool start_sign = false;  // it has left the preparation
    bool is_team = false;

  private:
    void CheckEquipChange(const tolvi::OrderedMap<int32_t, int32_t>& counts) const;
    void CheckCollectChange(const std::vector<S2C_TowerCollectionInfo>& collections) const;
};

// The last end of a climb, until the player has seen it.
template <class Record>
struct ShownOnce {
    bool is_result = false;
    Record challengeResult;

    void Keep(const Record& result) {
        challengeResult = result;
        is_result = true;
    }
};

// Whether this place has a climb.
bool HasClimb(const S2C_TeamChallengeInfo& place);

// What the client knows of the tower: the climb that is played, and what the player has at its foot. Main
// thread only.
class TowerDBManager {
  public:
    static TowerDBManager& Instance() { return Store<TowerDBManager>(); }

    using TowerInfo = game::TowerInfo;

    void UpdateTowerInfo(const S2C_TowerInfo& info);
    void UpdateTeamTowerInfo(const S2C_TeamTowerInfo& info);
    // The climb that was played is over.
    void ForgetClimb();
    void UpdateTowerTeammateInfo(const S2C_TowerTeammateProgressSync& progress) { teammateInfo = progress; }
    void UpdateChallengeInfo(const S2C_TowerChallengeInfo& info);
    void UpdateTowerShopBought(const tolvi::OrderedMap<int32_t, int32_t>& times) {
        bought_goods_id_to_times = times;
    }
    void UpdateTowerReceivedScoreRewards(const S2C_IntArrHolder& ids) {
        received_score_rewards_ids = ids.int_arr;
    }
    void UpdateTowerUnlockDifficultys(const std::vector<int32_t>& ids) { unlock_difficultys = ids; }
    void UpdateChallengeResultInfo(const S2C_TowerChallengeResult& result) {
        challengeResultInfo.Keep(result);
    }
    void UpdateActivityChallengeResultInfo(const S2C_ActivityTowerChallengeResult& result) {
        activity_challengeResultInfo.Keep(result);
    }
    void UpdateBought(const S2C_BoughtGoodsResult& result);
    // How the climb stands after a battle.
    void TakeBattleRewards(const S2C_TowerBattleRewards& rewards);
    // Whether an end of this kind of climb is still to be shown.
    bool HasEnd() const {
        return is_activity ? activity_challengeResultInfo.is_result : challengeResultInfo.is_result;
    }

    TowerInfo towerInfo;
    S2C_TowerTeammateProgressSync teammateInfo;
    S2C_ImageInfo teammate_image;
    ShownOnce<S2C_TowerChallengeResult> challengeResultInfo;
    ShownOnce<S2C_ActivityTowerChallengeResult> activity_challengeResultInfo;
    static constexpr int32_t alone = -1;
    int32_t team_archive_index = alone;  // of the team's climb that is played
    int32_t teammate_id = 0;
    std::string archive_id;
    int32_t coin = 0, score = 0;
    int32_t rotate_buff_id = 0;  // of this week
    bool has_single_progress = false;
    tolvi::OrderedMap<int32_t, int32_t> bought_goods_id_to_times;
    std::vector<int32_t> received_score_rewards_ids, unlock_difficultys;
    tolvi::OrderedMap<int32_t, int32_t> recruit_heros;  // picked before a climb: the kind by hero
    int32_t activity_id = 0;
    bool is_activity = false;  // the climb that is played is that of an activity
};

}  // namespace game
