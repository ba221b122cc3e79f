// How strong heroes are by what they carry, and what the player can do for them now.
#include <algorithm>
#include <functional>
#include <tuple>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/lookups.h"
#include "app/stores/player/held_records.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/levels/talent_effects.h"

namespace game {

namespace {

int32_t ScoreOf(const HeroElementCardInfo& card) {
    const int32_t steps = card.color - 1;
    return steps * 50 + static_cast<int32_t>((steps * 0.5 + 1) * card.level);
}

int32_t ScoreOf(const PetEquipInfo& equip) {
    const GveNewEquipVO* config = PetConfigManager::Instance().GetNewEquipVO(equip.id);
    if (!config) return 0;
    return (config->suit_id != -1 ? 15 : 10) * (config->quality + 1) +
           (config->group_id == 100 ? 10 : config->group_id) + (config->obtain != 0 ? 5 : 0);
}

}  // namespace

int32_t HeroCollection::HeroColour(int32_t skin_id) {
    return HeroUtils::ColourOf(skin_id);
}

int32_t HeroCollection::GetHeroScore(int32_t hero_id) const {
    return GetElementCardScore(hero_id) + GetHeroEquipScore(hero_id) + GetHeroSoulScore(hero_id);
}

int32_t HeroCollection::GetElementCardScore(int32_t hero_id) const {
    const HeroElementCard& cards = Store<Accessories>().heroElementCard;
    const HeroElementCardWearInfo* wear = cards.TryGetWearElementCardInfo(hero_id);
    if (!wear) return 0;
    int32_t score = 0;
    for (const ElementCardWearInfo& worn : wear->site_to_wear_info.Values()) {
        if (const HeroElementCardInfo* card = cards.TryGetElementCardInfo(worn.uid)) score += ScoreOf(*card);
    }
    return score;
}

int32_t HeroCollection::GetHeroEquipScore(int32_t hero_id) const {
    const PetCollection& store = Store<PetCollection>();
    const HeroEquipInfo* equips = store.GetHeroEquipInfo(HeroUtils::GetHeroOriginalId(hero_id));
    if (!equips) return 0;
    int32_t score = 0;
    for (const int32_t smid : equips->hero_equip_one.Values()) {
        if (const PetEquipInfo* equip = store.GetNewEquipInfo(smid)) score += ScoreOf(*equip);
    }
    return score;
}

int32_t HeroCollection::GetHeroSoulScore(int32_t hero_id) const {
    const HeroSoulInfo* soul = GetHeroSoulInfo(HeroUtils::GetHeroOriginalId(hero_id));
    if (!soul) return 0;
    int32_t score = 0;
    for (const HeroSoulInfoItem& item : soul->hero_soul_item_dict.Values()) {
        for (const HeroSoulBuffInfo& buff : item.soul_buff_list) score += buff.score;
    }
    return score;
}

// The step up from the hero's level; null at the highest one that its quality allows.
const HeroLevelUpVO* HeroCollection::NextLevel(int32_t skin_id) const {
    if (!HasGveHero(skin_id)) return nullptr;
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroColour(skin_id);
    const int32_t level = GetGveHeroCardLevel(skin_id);
    if (level >= config.GetHeroLvLimit(colour, GetHeroCardQuality(skin_id))) return nullptr;
    return config.GetHeroLevelUpVO(colour, level);
}

int64_t HeroCollection::Reduced(int64_t cost, int32_t star_map_effect) const {
    const std::optional<StarMapInfo> effect = GetStarMapEffectByType(star_map_effect);
    return effect ? cost - TalentEffects::PartOf(cost, effect->effect_vo, effect->count) : cost;
}

int64_t HeroCollection::BreakCost(int64_t silver) const {
    return Reduced(silver, TalentEffects::cheaper_break);
}
int64_t HeroCollection::LevelCost(int64_t experience) const {
    return Reduced(experience, TalentEffects::cheaper_level);
}

int32_t HeroCollection::LevelNeed(int32_t colour, int32_t level) const {
    const HeroLevelUpVO* next = CardConfigManager::Instance().GetHeroLevelUpVO(colour, level);
    return static_cast<int32_t>(LevelCost(FieldOf(next, &HeroLevelUpVO::need_exp)));
}

bool HeroCollection::IsLvUp(int32_t skin_id) const {
    const HeroLevelUpVO* next = NextLevel(skin_id);
    if (!next || next->is_break == 1) return false;
    return hero_exp_pool >= LevelCost(next->need_exp) - GetHeroCardExp(skin_id);
}

bool HeroCollection::IsBreak(int32_t skin_id) const {
    const HeroLevelUpVO* next = NextLevel(skin_id);
    if (!next || next->is_break != 1) return false;
    const Backpack& store = Store<Backpack>();
    const ResourceCountVO* price = RowAt(next->cost_resource, 0);
    if (price && !store.CurrentResIsEnough(price->type, BreakCost(price->count))) return false;
    const bool has_replacement =
        !next->cost_item_replace.Empty() && store.ItemIsEnough(next->cost_item_replace);
    if (!store.ItemIsEnough(next->cost_item) && !has_replacement) return false;
    return hero_exp_pool >= next->need_exp - GetHeroCardExp(skin_id) && !LvBreakConfine(skin_id);
}

bool HeroCollection::LvBreakConfine(int32_t skin_id) const {
    const SystemVO* rule = Setting(SYSTEMCONFIG_ID::HERO_LEVEL_BREAK_CONDITION);
    if (!rule || rule->param.size() < 4 || rule->intvalue != HeroColour(skin_id)) return false;
    const int32_t first_level = rule->param[0];
    const int32_t step = rule->param[1];
    const int32_t fewest_heroes = rule->param[2];
    const int32_t levels_below = rule->param[3];

    const int32_t level = GetGveHeroCardLevel(skin_id);
    const int32_t above = level - first_level;
    if (above < 0 || (step == 0 ? above != 0 : above % step != 0)) return false;
    return GetHeroNumByLevel(rule->intvalue, level - levels_below) < fewest_heroes;
}

bool HeroCollection::IsQualityUp(int32_t skin_id) const {
    if (!HasGveHero(skin_id)) return false;
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroColour(skin_id);
    const int32_t quality = GetHeroCardQuality(skin_id);
    if (quality >= config.GetHeroQualityLimit(colour)) return false;
    const HeroQualityUpVO* next = config.GetHeroQualityUpVO(colour, quality);
    const Backpack& store = Store<Backpack>();
    return next && GetGveHeroCardNum(skin_id) >= next->cost_card_num &&
           store.CurrentResIsEnough(next->cost_resource) && store.ItemIsEnough(next->cost_item);
}

int32_t HeroCollection::GetState(int32_t hero_id) const {
    if (IsQualityUp(hero_id)) return 3;
    if (IsBreak(hero_id)) return 2;
    return IsLvUp(hero_id) ? 1 : 0;
}

std::vector<int32_t> HeroCollection::BestHeroes() const {
    const S2C_RecommondBattleArrays& teams = Store<HeldRecords>().gve_recommond_battle_arrays;
    const std::vector<int32_t>& chosen = ItemAt(teams.recommond_battle_arrays, teams.selected_id).hero_ids;
    const auto worth = [&](int32_t id) {
        return std::tuple(Has(chosen, id), HeroColour(id), GetHeroCardQuality(id), GetGveHeroCardLevel(id),
                          -id);
    };
    std::vector<int32_t> ids;
    for (const auto& [id, hero] : gve_card_package) {
        if (hero.IsOwned()) ids.push_back(id);
    }
    std::ranges::sort(ids, std::greater(), worth);
    return ids;
}

}  // namespace game
