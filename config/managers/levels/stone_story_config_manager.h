/*
 * Serves the story of each hero's stone, its talks and chapters as well as the battles, events and
 * shops on the way. Chapters and talks are grouped by hero in the index, while the rest is read
 * straight from the table. Some ids are keys and others are places in a list, so the two kinds
 * must not be swapped. The nodes of the way lie inside the row of the hero and are picked out by
 * chapter.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/stone_story.h"

namespace game {

// Both groups go by hero id and point to rows of the table, which has to outlive them.
struct StoneStoryIndex {
    RowGroups<int32_t, StoneStoryChapter> hero_chapter_dict;
    RowGroups<int32_t, StoneStoryTalk> hero_talk_dict;

    void InitData(const StoneStoryConfigVO& table);
};

// The story of each hero's stone: talks, and a way through battles and events as in the tower.
class StoneStoryConfigManager
    : public tolvi::ManifestData<StoneStoryConfigManager, StoneStoryConfigVO, StoneStoryIndex> {
  public:
    const std::vector<const StoneStoryChapter*>& GetStoryChapterList(int32_t hero_id) const {
        return FindAll(Lookup().hero_chapter_dict, hero_id);
    }
    // Both by position.
    const StoneStoryChapter* GetStoryChapterVO(int32_t hero_id, int32_t index) const {
        // The index counts from 0 within the chapters of this hero, not within the whole table.
        return ItemAt(GetStoryChapterList(hero_id), index);
    }
    // Here the id is a place among the hero's talks, while GetLastTalkId compares the id field of
    // the rows. A result of that method fits here only where the ids count from 0 in the order of
    // the rows.
    const StoneStoryTalk* GetTalkVO(int32_t hero_id, int32_t id) const {
        return ItemAt(FindAll(Lookup().hero_talk_dict, hero_id), id);
    }
    const StoneStoryText* TryGetText(int32_t id) const { return Data().text.Find(id); }
    // Where the talks lead that follow without a choice.
    int32_t GetLastTalkId(int32_t hero_id, int32_t start_talk_id) const;

    const StoneStoryHeroLevel* GetHeroLevelVO(int32_t hero_id) const {
        return Data().hero_level.Find(hero_id);
    }
    // Goes through the hero's own row first and then keeps the nodes of one chapter. The list is
    // built at each call and points to nodes that stay in the table.
    std::vector<const StoneStoryLevelTypeVO*> GetTowerNextStepPath(int32_t hero_id, int32_t chapter) const {
        return AllWhere(FieldOf(GetHeroLevelVO(hero_id), &StoneStoryHeroLevel::resource),
                        &StoneStoryLevelTypeVO::chapter, chapter);
    }
    // Takes a level and matches it exactly; GetBattleLevel goes the other way, from experience to
    // level.
    const StoneStoryBattleExp* GetBattleExpVO(int32_t level) const {
        return FirstWhere(Data().battle_exp, &StoneStoryBattleExp::battle_level, level);
    }
    // 1 below the first threshold.
    int32_t GetBattleLevel(int32_t exp) const;
    // From 1.
    const StoneStoryCollectionsVO* GetCollectConfig(int32_t id) const {
        // Collection 1 is row 0, so the order of the rows must follow the ids.
        return RowAt(Data().collections, id - 1);
    }
    const tolvi::Rows<StoneStoryCollectionsVO>& GetCollectConfigs() const { return Data().collections; }
    const StoneStoryShopConfig* GetShopConfig(int32_t id) const { return Data().shop_config.Find(id); }
    const StoneStoryEventInfoVO* GetEventInfoVO(int32_t event_id) const {
        return Data().event_info.Find(event_id);
    }
    const StoneStoryGambleInfoVO* GetGambleInfoVO(int32_t gamble_id) const {
        return Data().gamble_info.Find(gamble_id);
    }
    const StoneStoryChooseHeroVO* GetChooseHero(int32_t id) const { return Data().choose_hero.Find(id); }
    // The colour is the key itself and is not shifted; GetHeroConvertVO uses it in the same way.
    const StoneStoryRecruitCostVO* GetRecruitCostVO(int32_t colour) const {
        return Data().recruit_cost.Find(colour);
    }
    const StoneStoryHeroConvertVO* GetHeroConvertVO(int32_t colour) const {
        return Data().hero_convert.Find(colour);
    }
    const std::vector<std::vector<int32_t>>& GetReplaceNum() const { return Data().replace; }
};

}  // namespace game
