#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/cards.h"
#include "config/records/shared.h"

namespace game {

struct CardIndex {
    RowGroups<int32_t, HeroLevelUpVO> level_up_dict;               // by colour, from level 0
    RowGroups<int32_t, HeroQualityUpVO> quality_up_dict;           // by colour, from quality 0
    RowIndex<int32_t, HeroSoulBuffPool> hero_soul_buff_pool_dict;  // by id; the last one counts
    std::vector<const HeroSoulBuffPool*> max_color_hero_soul_buff_list;

    void InitData(const CardConfigVO& table);
};

// How heroes grow in the lobby: levels and qualities by colour, properties, souls and accessories.
class CardConfigManager : public tolvi::ManifestData<CardConfigManager, CardConfigVO, CardIndex> {
  public:
    // The steps up from a level and from a quality.
    const HeroLevelUpVO* GetHeroLevelUpVO(int32_t colour, int32_t level) const;
    const HeroQualityUpVO* GetHeroQualityUpVO(int32_t colour, int32_t quality) const;
    // The highest level at this quality.
    int32_t GetHeroLvLimit(int32_t colour, int32_t quality) const;
    int32_t GetHeroQualityLimit(int32_t colour) const;
    // The first quality that allows more than this level; 0 without one.
    int32_t GetNextLvLimitQuality(int32_t colour, int32_t level) const;
    int32_t GetBanCardPoolLimit(int32_t colour) const { return ItemAt(Data().ban_card_limit, colour); }

    // The lists in it are by star, quality and level. These look up the hero of the skin.
    const GveHeroLevelProperty* GetHeroProperty(int32_t skin_id) const;
    const tolvi::Rows<GveHeroDataPropertyVO>& GetHeroQualityProperty(int32_t skin_id) const {
        return FieldOf(GetHeroProperty(skin_id), &GveHeroLevelProperty::property);
    }
    const tolvi::Rows<HeroLevelDataPropertyVO>& GetHeroLevelProperty(int32_t skin_id) const {
        return FieldOf(GetHeroProperty(skin_id), &GveHeroLevelProperty::level_property);
    }
    const std::string& GetFetterDesc(int32_t skin_id, int32_t quality, int32_t bond) const {
        return ItemAt(FieldOf(Required(GetHeroQualityProperty(skin_id), quality),
                              &GveHeroDataPropertyVO::fetters_buff_desc),
                      bond);
    }
#define GROWING(property)                                                                                   \
    engine::Fixed property(int32_t skin_id, int32_t quality, int32_t level, int32_t star) const {           \
        return Grown(GetHeroProperty(skin_id), &GveHeroLevelProperty::property, star,                       \
                     &HeroLevelDataPropertyVO::property, level, &GveHeroDataPropertyVO::property, quality); \
    }
    GROWING(strength)
    GROWING(agility)
    GROWING(intelligence)
    GROWING(base_damage)
    GROWING(mp)
    GROWING(attack_speed)
    GROWING(critical_hit_rate)
    GROWING(skill_critical_hit_rate)
    GROWING(critical_hit_damage)
    GROWING(skill_critical_hit)
#undef GROWING

    const HeroSoulVO* GetHeroSoulVO(int32_t id) const {
        return Required(Data().hero_soul, id);
    }
    const RowIndex<int32_t, HeroSoulBuffPool>& GetHeroSoulBuffAll() const {
        return Lookup().hero_soul_buff_pool_dict;
    }
    const HeroSoulBuffPool* GetHeroSoulBuffPoolVO(int32_t id) const {
        return OrMissing(Find(Lookup().hero_soul_buff_pool_dict, id),
                         "hero_soul_buff_pool_dict  没有这个 id =========", id);
    }
    // Whether the value of the buff is a plain number.
    bool IsBuffValueNumber(int32_t id) const {
        return FieldOf(GetHeroSoulBuffPoolVO(id), &HeroSoulBuffPool::val_type) == 1;
    }
    // The best buffs.
    const std::vector<const HeroSoulBuffPool*>& GetHeroSoulBuffList() const {
        return Lookup().max_color_hero_soul_buff_list;
    }
    const HeroSoulItemVO* GetHeroSoulItemVO(int32_t id) const {
        return Required(Data().hero_soul_item, id);
    }
    const tolvi::RowMap<int32_t, HeroSoulItemVO>& GetHeroSoulItemDict() const {
        return Data().hero_soul_item;
    }
    int32_t GetHeroSoulRefineUnlock() const {
        return Data().hero_soul_refine_unlock;
    }

    const HeroBuffPoolVO* GetHeroBuffPoolVO(int32_t id) const {
        return FirstWhere(Data().buff_pool, &HeroBuffPoolVO::id, id);
    }
    const HeroAccessoriesVO* GetAccessoriesVO(int32_t id) const {
        return Required(Data().hero_accessories, id);
    }
    const std::vector<int32_t>& GetAccessoriesList() const {
        return Data().hero_accessories.Keys();
    }
    const HeroAccessoriesLevelVO* GetHeroAccessoriesLevel(int32_t id, int32_t star) const {
        return FirstWhere(Data().hero_accessories_level, &HeroAccessoriesLevelVO::id, id,
                          &HeroAccessoriesLevelVO::star, star);
    }
    const HeroAccessoriesOptionalBox* GetBoxRewardByType(int32_t type) const {
        return Required(Data().hero_accessories_optional_box, type);
    }
    const HeroDecomposeVO* GetHeroDecomposeInfo(int32_t colour) const {
        return Required(Data().hero_decompose, colour);
    }

    const ItemRewardConfigVO* GetElementCostItem() const {
        return RowAt(Data().element_card_cost, 0);
    }
    int32_t GetElementGachaMaxNum() const {
        return Data().element_card_orange;
    }

  private:
    // The value at this star, raised by what the level brings and then by what the quality brings.
    template <class Base>
    static engine::Fixed Grown(const GveHeroLevelProperty* hero,
                               std::vector<Base> GveHeroLevelProperty::*base, int32_t star,
                               engine::Fixed HeroLevelDataPropertyVO::*by_level, int32_t level,
                               engine::Fixed GveHeroDataPropertyVO::*by_quality, int32_t quality) {
        if (!hero) return 0;
        return engine::Fixed(ItemAt(hero->*base, star)) *
               (1 + FieldOf(Required(hero->level_property, level), by_level)) *
               (1 + FieldOf(Required(hero->property, quality), by_quality));
    }
};

}  // namespace game
