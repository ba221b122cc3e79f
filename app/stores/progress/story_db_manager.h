#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/store.h"
#include "base/ordered_map.h"
#include "net/messages/story_records.h"

namespace game {

// A card that the player has bought, for as long as it lasts.
struct S2CVipInfo {
    int32_t type = 0;
    int64_t expire_time = 0;  // ms of the server's clock; -1: never
    bool received_daily_reward = false;
};
struct S2CVipInfos {
    std::vector<S2CVipInfo> vip_infos;
    std::vector<int32_t> bought_cards;
    tolvi::OrderedMap<int32_t, tolvi::OrderedMap<int32_t, int32_t>> type_to_times;
};

// How far the player has come in the story, whose chapters have levels, and the stamina that these cost.
// Chapters and levels go by their ids, in the order of the server. Main thread only.
class StoryDBManager {
  public:
    static StoryDBManager& Instance() { return Store<StoryDBManager>(); }

    void UpdateStoryInfo(const S2C_StoryInfos& story);
    void Clear();

    void SendSweep(int32_t chapter, int32_t level);
    // The settlement of the level before leads there.
    void SendIntoBattle(int32_t level) const;

    bool StoryIsOpenLevel(int32_t chapter, int32_t level) const;
    bool StoryIsPassLevel(int32_t chapter, int32_t level) const;
    bool StoryIsOpenLevel(int32_t level) const;
    bool StoryIsPassLevel(int32_t level) const;
    // 0 before the server has told of any.
    int32_t GetStorySelectLevel() const { return GetStoryMaxLevel(); }
    int32_t GetStoryMaxLevel() const;
    int32_t GetStoryMaxChapter() const;
    int32_t GetStoryMinChapter() const;
    // -1 for what is not open yet.
    int32_t GetChapterByLevel(int32_t level) const;
    int32_t GetMaxOpenLevelByChapter(int32_t chapter) const;
    // The level if the chapter has it, else the first one there.
    int32_t GetStartLevelByChapter(int32_t chapter, int32_t current_level) const;

    int32_t GetTopMaxStamina() const;
    int32_t GetMaxStamina() const;
    int32_t GetBuyStaminaMaxCount() const;
    int32_t GetBuyStaminaCurrentCount() const { return infos.past_buy_times; }
    // The next noble level with which more can be bought; -1 without one.
    int32_t GetNoblelevelByBuyStaminaCountUp() const;
    // Whether the player may skip battles, and the next noble level that allows it.
    bool IsCanPassFight() const;
    int32_t GetNoblelevelByPassFight() const;

    const S2CVipInfo* GetVipInfoByType(int32_t type) const;
    // The player has a card with which battles may run at double speed. Where none is sold, everybody may.
    bool IsCanSpeed() const;
    static bool IsSpeedSold();

    S2C_StoryInfos infos;
    S2CVipInfos vipInfo;   // for scripts to fill
    bool isSweep = false;  // the next rewards are for levels that were swept through
};

}  // namespace game
