#include "app/stores/belongings/hero_step.h"

#include <algorithm>

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"

namespace game {

namespace {

// The step up from a level.
HeroStep From(int32_t skin, int32_t level) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(skin);
    if (!heroes.HasGveHero(skin) ||
        level >= config.GetHeroLvLimit(colour, config.GetHeroQualityLimit(colour)))
        return {};
    const HeroLevelUpVO* row = config.GetHeroLevelUpVO(colour, level);
    if (!row) return {};
    HeroStep step{.to = row->is_break == 1 ? HeroStep::To::Break : HeroStep::To::Level,
                  .skin = skin,
                  .level = level + 1};
    // The star map makes only levels cheaper.
    const int64_t needed = step.to == HeroStep::To::Level ? heroes.LevelCost(row->need_exp) : row->need_exp;
    step.experience = std::max<int64_t>(needed - heroes.GetHeroCardExp(skin), 0);
    if (level >= config.GetHeroLvLimit(colour, heroes.GetHeroCardQuality(skin)))
        step.needed_quality = config.GetNextLvLimitQuality(colour, level);
    if (step.to == HeroStep::To::Level) return step;
    if (const ResourceCountVO* silver = RowAt(row->cost_resource, 0))
        step.resource = ItemAnyInfo::OfResource(silver->type, heroes.BreakCost(silver->count));
    for (const auto* list : {&row->cost_item, &row->cost_item_replace}) {
        if (const ItemRewardConfigVO* item = RowAt(*list, 0))
            step.items.push_back(ItemAnyInfo::OfItem(item->id, item->count));
    }
    const SystemVO* rule = Setting(SYSTEMCONFIG_ID::HERO_LEVEL_BREAK_CONDITION);
    if (level == heroes.GetGveHeroCardLevel(skin) && heroes.LvBreakConfine(skin))
        step.needed_others = {rule->param[2], level - rule->param[3]};
    return step;
}

}  // namespace

HeroStep HeroStep::ToLevel(int32_t skin) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const int32_t level = heroes.GetGveHeroCardLevel(skin);
    if (heroes.HeroResonance(skin) && heroes.GetHeroRealityLevel(skin) < level)
        return {.skin = skin, .is_lent = true};
    return From(skin, level);
}

HeroStep HeroStep::ToBreak(int32_t skin) {
    HeroStep step = ToLevel(skin);
    while (step.to == To::Level) step = From(skin, step.level);
    return step;
}

HeroStep HeroStep::ToQuality(int32_t skin) {
    const HeroCollection& heroes = Store<HeroCollection>();
    const CardConfigManager& config = CardConfigManager::Instance();
    const int32_t colour = HeroUtils::ColourOf(skin);
    const int32_t quality = heroes.GetHeroCardQuality(skin);
    const HeroQualityUpVO* row =
        quality < config.GetHeroQualityLimit(colour) ? config.GetHeroQualityUpVO(colour, quality) : nullptr;
    if (!row || !heroes.HasGveHero(skin)) return {};
    HeroStep step{.to = To::Quality, .skin = skin, .level = quality + 1, .cards = row->cost_card_num};
    if (const ResourceCountVO* silver = RowAt(row->cost_resource, 0))
        step.resource = ItemAnyInfo::OfResource(silver->type, silver->count);
    if (const ItemRewardConfigVO* item = RowAt(row->cost_item, 0))
        step.items = {ItemAnyInfo::OfItem(item->id, item->count)};
    return step;
}

HeroStep HeroStep::Best(int32_t skin) {
    const HeroStep quality = ToQuality(skin), level = ToLevel(skin);
    const bool is_payable = quality.IsOpen() && !quality.Missing();
    return is_payable || (!level.IsOpen() && quality.IsOpen()) ? quality : level;
}

size_t HeroStep::OwnedItem() const {
    const auto owned = std::ranges::find_if(items, [](const ItemAnyInfo& item) {
        return Store<Backpack>().CurrentItemIsEnough(item.item_id, item.item_count);
    });
    return owned == items.end() ? 0 : static_cast<size_t>(owned - items.begin());
}

std::optional<ItemAnyInfo> HeroStep::Missing(size_t choice) const {
    const HeroCollection& heroes = Store<HeroCollection>();
    const Backpack& backpack = Store<Backpack>();
    if (const int64_t lack = experience - heroes.GetHeroExpPool(); lack > 0)
        return ItemAnyInfo::OfItem(experience_item, lack);
    if (!items.empty()) {
        const ItemAnyInfo& item = items[std::min(choice, items.size() - 1)];
        const int64_t lack = item.item_count - backpack.GetItemNumByConfigyID(item.item_id);
        if (lack > 0) return ItemAnyInfo::OfItem(item.item_id, lack);
    }
    if (const auto lack = MissingResource()) return lack;
    if (const int32_t lack = MissingCards(); lack > 0) return ItemAnyInfo::OfItem(skin, lack);
    return {};
}

std::optional<ItemAnyInfo> HeroStep::MissingResource() const {
    if (!resource) return {};
    const int64_t lack = resource->item_count - Store<Backpack>().GetResourceNum(resource->item_id);
    return lack > 0 ? std::optional(ItemAnyInfo::OfResource(resource->item_id, lack)) : std::nullopt;
}
int32_t HeroStep::MissingCards() const {
    return std::max(cards - Store<HeroCollection>().GetGveHeroCardNum(skin), 0);
}

}  // namespace game
