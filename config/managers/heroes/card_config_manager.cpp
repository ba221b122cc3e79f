#include "config/managers/heroes/card_config_manager.h"

#include "config/managers/heroes/hero_config_manager.h"

namespace game {

void CardIndex::InitData(const CardConfigVO& table) {
    constexpr int32_t best_score = 1000;
    level_up_dict = GroupBy(table.hero_level_up, &HeroLevelUpVO::colour);
    quality_up_dict = GroupBy(table.hero_quality_up, &HeroQualityUpVO::colour);
    hero_soul_buff_pool_dict = LastBy(table.hero_soul_buff_pool, &HeroSoulBuffPool::id);
    max_color_hero_soul_buff_list =
        AllWhere(table.hero_soul_buff_pool, &HeroSoulBuffPool::end_score, best_score);
}

const HeroLevelUpVO* CardConfigManager::GetHeroLevelUpVO(int32_t colour, int32_t level) const {
    return OrMissing(ItemAt(FindAll(Lookup().level_up_dict, colour), level), "heroes of colour ", colour,
                     " have no level ", level);
}

const HeroQualityUpVO* CardConfigManager::GetHeroQualityUpVO(int32_t colour, int32_t quality) const {
    return OrMissing(ItemAt(FindAll(Lookup().quality_up_dict, colour), quality), "heroes of colour ", colour,
                     " have no quality ", quality);
}

int32_t CardConfigManager::GetHeroLvLimit(int32_t colour, int32_t quality) const {
    return FieldOr(GetHeroQualityUpVO(colour, quality), &HeroQualityUpVO::level_limit, 1) - 1;
}

int32_t CardConfigManager::GetHeroQualityLimit(int32_t colour) const {
    const size_t count = FindAll(Lookup().quality_up_dict, colour).size();
    return count == 0 ? 0 : static_cast<int32_t>(count) - 1;
}

int32_t CardConfigManager::GetNextLvLimitQuality(int32_t colour, int32_t level) const {
    for (const HeroQualityUpVO* step : FindAll(Lookup().quality_up_dict, colour)) {
        if (step->level_limit - 1 > level) return step->quality;
    }
    return 0;
}

const GveHeroLevelProperty* CardConfigManager::GetHeroProperty(int32_t skin_id) const {
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    if (!skin) return nullptr;
    return OrMissing(Data().hero_level_property.Find(skin->hero_config_id),
                     "没有这个英雄的属性============", skin->hero_config_id);
}

}  // namespace game

INSTANCE(game::CardConfigManager)
