#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/ordered_map.h"
#include "config/records/campaign.h"
#include "config/records/cards.h"
#include "net/messages/heroes_records.h"
#include "net/messages/items_records.h"
#include "net/messages/pvp_records.h"

namespace game {

// A hero that the player has, or may try.
struct GveHeroInfo : S2C_GveHeroInfo {
    GveHeroInfo() = default;
    GveHeroInfo(int32_t id, const S2C_GveHeroInfo& info)
        : S2C_GveHeroInfo(info), card_config_id(id), battle_array_count(info.use_times) {
        is_entity = false;  // of no meaning here
    }
    // Otherwise `count` battles are left to try it.
    bool IsOwned() const { return count == -1; }

    int32_t card_config_id = 0;
    int64_t battle_array_count = 0;
};

struct HeroSoulBuffInfo {
    HeroSoulBuffInfo() = default;
    explicit HeroSoulBuffInfo(const S2C_HeroSoulBuff& buff)
        : buff_id(buff.id), buff_value(buff.val), score(buff.score) {}

    int32_t buff_id = 0;
    int32_t buff_value = 0;
    int32_t score = 0;
};
struct HeroSoulInfoItem {
    HeroSoulInfoItem() = default;
    explicit HeroSoulInfoItem(const S2C_HeroSoulInfoItem& item) { SetInfo(item); }
    void SetInfo(const S2C_HeroSoulInfoItem& item);

    int32_t unlock = 0;
    int32_t lock_info = 0;
    std::vector<HeroSoulBuffInfo> soul_buff_list;
};
struct HeroSoulInfo {
    HeroSoulInfo() = default;
    explicit HeroSoulInfo(const S2C_HeroSoulInfo& info) { UpdateSoulInfo(info); }
    void UpdateSoulInfo(const S2C_HeroSoulInfo& info);
    // Only for a slot that is there.
    void UpdateSoulInfoItem(int32_t slot, const S2C_HeroSoulInfoItem& item);

    tolvi::OrderedMap<int32_t, HeroSoulInfoItem> hero_soul_item_dict;  // by slot
    int32_t slot_unlock = 0;
};

// Which heroes are shown where.
struct NewHeroStateInfo {
    void UpdateNewHeroStateInfo(const S2C_NewHeroState& state);
    bool IsShowHero(int32_t hero_id) const;

    tolvi::OrderedMap<int32_t, int32_t> next_hero_dict;  // time by hero id
    std::vector<int32_t> activity_hero_list;
    std::vector<int32_t> ordinary_hero_list;
    std::vector<int32_t> up_hero_list;
    std::vector<int32_t> super_hero_list;
    std::vector<int32_t> new_player_hero_list;  // from the tables
    std::vector<int32_t> shop_hero_list;
};

struct StarMapInfo {
    int32_t count = 0;  // how often the effect is active
    const TalentEffectVO* effect_vo = nullptr;
};

using GveBoxInfo = S2C_GveBoxItem;

struct HeroCollectionData {
    tolvi::OrderedMap<int32_t, GveHeroInfo> gve_card_package;  // by hero config id
    tolvi::OrderedMap<int32_t, int32_t> gve_card_num_map;
    std::vector<int32_t> gve_card_skin_list;
    tolvi::OrderedSet<int32_t> gve_red_card_list;  // heroes of the best colour that have been seen
    int64_t hero_exp_pool = 0;
    tolvi::OrderedMap<int32_t, HeroSoulInfo> hero_soul_dict;
    bool is_hero_soul_unlock = false;
    std::vector<int32_t> all_hero_list;  // of the season
    std::vector<S2C_OwendCardVO> owned_card;
    tolvi::OrderedMap<int32_t, int32_t> starmap_activate_map;  // how often, by effect
    bool is_first_sync_hero = true;
    int32_t gve_crown_exp = 0;
    int32_t gve_crown_level = 0;
    int32_t box_index = 0;
    int32_t box_cd_index = 0;
    int32_t box_clear_left_time_today = 0;
    int32_t box_exp = 0;
    tolvi::OrderedMap<int32_t, GveBoxInfo> box_open_time_map;  // by slot
    int32_t gacha_today = 0;
};

// The player's heroes. hero_config_manager.h tells which ids a hero has; where "skin_id" is asked for, any
// skin of the hero will do. Pointers are good until the next message.
class HeroCollection : public HeroCollectionData {
  public:
    void UpdateGvePackageHero(const S2C_GveHeroesPackage& package);
    void UpdateSeasonHeroes(const S2C_PvpSeasonHero& season);
    void UpdateStarMapActivateList(const tolvi::OrderedMap<int32_t, int32_t>& activations) {
        starmap_activate_map = activations;
    }
    void UpdateHeroSoul(const S2C_HeroSoul& souls);
    void UpdateHeroSoulInfo(int32_t hero_id, const S2C_HeroSoulInfo& info);
    void UpdateHeroSoulItem(int32_t hero_id, int32_t slot, const S2C_HeroSoulInfoItem& item);
    void UpdateHeroSoulByHeroId(const S2C_HeroSoulRefine& refined);

    // By the skin.
    int32_t GetHeroCurrentSkin(int32_t hero_skin_id) const;  // -1 without the hero
    int32_t WornSkin(int32_t hero) const;  // what to show of a hero: itself, unless it wears another skin
    bool SkinIsUsed(int32_t hero_skin_id) const;
    bool HasSkin(int32_t hero_skin_id) const;  // false while the hero is only on trial
    bool HasHeroSkin(int32_t skin_id) const;

    // By the hero config id.
    int32_t GetExpericeHeroCardNum(int32_t hero_id) const;
    bool HasGveSkinHero(int32_t hero_config_id) const;
    bool IsUseExpericeHeroCard(int32_t hero_config_id) const;
    std::vector<int32_t> GetGve_Card_PackageList() const { return gve_card_package.Keys(); }
    bool IsOwnedCard(int32_t hero_id) const;
    int32_t GetReadStoryState(int32_t hero_id) const;  // -1: unknown
    const HeroSoulInfo* GetHeroSoulInfo(int32_t hero_config_id) const {
        return hero_soul_dict.Find(hero_config_id);
    }
    const HeroSoulInfoItem* GetHeroSoulInfo(int32_t hero_config_id, int32_t slot) const;

    // By any skin of the hero; 0 or false for one that the player hasn't got.
    bool HasGveHero(int32_t skin_id) const;
    int32_t GetGveHeroCardNum(int32_t skin_id) const;
    int32_t GetGveHeroCardLevel(int32_t skin_id) const;
    int32_t GetHeroRealityLevel(int32_t skin_id) const;
    bool HeroResonance(int32_t skin_id) const;
    int64_t GetHeroCardExp(int32_t skin_id) const;
    int32_t GetHeroCardQuality(int32_t skin_id) const;
    int64_t GetHeroBattleArrayCount(int32_t skin_id) const;

    int64_t GetHeroExpPool() const { return hero_exp_pool; }
    // Of the season's heroes; the sums and counts are of those that the player has.
    int32_t GetGveHeroNum() const { return static_cast<int32_t>(all_hero_list.size()); }
    int32_t GetTotalHeroLevel() const;
    int32_t GetTotalHeroQuality() const;
    int32_t GetTotalHeroQualityByColour(int32_t least_colour) const;
    int32_t GetHeroNumByLevel(int32_t colour, int32_t least_level) const;

    // Nothing while the effect isn't active.
    std::optional<StarMapInfo> GetStarMapEffectByType(int32_t type) const;

    // How strong what the hero carries is.
    int32_t GetHeroScore(int32_t hero_id) const;
    int32_t GetElementCardScore(int32_t hero_id) const;
    int32_t GetHeroEquipScore(int32_t hero_id) const;
    int32_t GetHeroSoulScore(int32_t hero_id) const;

    // What effects of the star map leave of a price.
    int64_t BreakCost(int64_t silver) const;
    int64_t LevelCost(int64_t experience) const;
    // What the player can pay for now.
    bool IsQualityUp(int32_t skin_id) const;
    bool IsBreak(int32_t skin_id) const;
    // The experience from one level to the next, for this player.
    int32_t LevelNeed(int32_t colour, int32_t level) const;
    bool IsLvUp(int32_t skin_id) const;
    // Whether too few other heroes have come far enough for the next break.
    bool LvBreakConfine(int32_t skin_id) const;
    // 3 a better quality, 2 a break, 1 a level, 0 nothing.
    int32_t GetState(int32_t hero_id) const;
    // All heroes, the best first: until the player chooses a team, he fights with the first ones.
    std::vector<int32_t> BestHeroes() const;

    bool is_hide_hero_soul_refine_shoot_tips = false;
    NewHeroStateInfo heroStateInfo;

  private:
    const GveHeroInfo* HeroOfSkin(int32_t skin_id) const;
    const HeroLevelUpVO* NextLevel(int32_t skin_id) const;
    // What an effect of the star map leaves of it.
    int64_t Reduced(int64_t cost, int32_t star_map_effect) const;
    template <class Value>
    int32_t SumOfSeason(const Value& value) const;
    static int32_t HeroColour(int32_t skin_id);
};

}  // namespace game
