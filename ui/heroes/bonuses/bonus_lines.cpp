#include "ui/heroes/bonuses/bonus_lines.h"

#include <algorithm>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/constants/game_function.h"
#include "config/constants/trigger_buff_type.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "ui/heroes/soul_rows.h"

namespace game {

using engine::Fixed;

namespace {

constexpr int32_t plain_number = 1, ten_thousand = 10'000, frames_a_second = 30;

bool IsFirst(const std::vector<int32_t>& trigger_types, TriggerBuffType type) {
    return !trigger_types.empty() && trigger_types.front() == static_cast<int32_t>(type);
}
Fixed PartOf(int64_t value) {
    return Fixed(value) / ten_thousand;
}

// The value of a buff at this ratio, in ten-thousandths.
template <class Pool>
Fixed ShareOf(const Pool& pool, int32_t ratio) {
    const int64_t product = int64_t{pool.start_val} * ratio;
    const Fixed share = Fixed(product / ten_thousand) + PartOf(product % ten_thousand);
    return pool.val_type == plain_number ? share : share / ten_thousand;
}
// The same for things of pets and for runes. A duration in frames becomes seconds.
Fixed ShownShareOf(const PetEquipBuffPoolVO& pool, int32_t ratio) {
    const bool is_time = IsFirst(pool.trigger_type, TriggerBuffType::add_summon_duartion_time);
    return is_time ? ShareOf(pool, ratio) / frames_a_second : ShareOf(pool, ratio);
}

}  // namespace

void BonusLines::Add(const std::vector<int32_t>& trigger_types, const Fixed& value, bool is_number) {
    for (const int32_t type : trigger_types) {
        const auto same = std::ranges::find(lines_, type, &BonusLine::trigger_type);
        if (same == lines_.end()) {
            lines_.push_back({value, is_number, type});
        } else {
            same->buff_value += value;
        }
    }
}

void BonusLines::AddAccessory(int32_t config_id, int32_t star) {
    const CardConfigManager& config = CardConfigManager::Instance();
    const HeroAccessoriesLevelVO* level = config.GetHeroAccessoriesLevel(config_id, star);
    for (const int32_t id : FieldOf(level, &HeroAccessoriesLevelVO::trigger_id)) {
        if (const HeroBuffPoolVO* pool = config.GetHeroBuffPoolVO(id))
            Add(pool->trigger_type, ShareOf(*pool, level->trigger_ratio), pool->val_type == plain_number);
    }
}

void BonusLines::AddRune(int32_t level, const std::vector<int32_t>& buffs) {
    const PetConfigManager& config = PetConfigManager::Instance();
    const PetRuneVO* rune = config.GetPetRuneVo(level);
    if (!rune) return;
    for (const int32_t buff : buffs) {
        if (const PetEquipBuffPoolVO* pool = config.GetPetEquipBuffPoolVO(buff))
            Add(pool->trigger_type, ShownShareOf(*pool, rune->trigger_ratio), pool->val_type == plain_number);
    }
}

BonusLines BonusLines::OfAccessories(int32_t hero) {
    BonusLines lines;
    const Accessories& owned = Store<Accessories>();
    const HeroAccessoryWearInfo* worn = owned.GetHeroAccessoryWearInfo(hero);
    if (!worn) return lines;
    for (const int32_t uid : worn->site_wear_infos.Values()) {
        if (const HeroAccessoryInfo* accessory = owned.GetHeroAccessoryInfoById(uid))
            lines.AddAccessory(accessory->config_id, accessory->star);
    }
    return lines;
}

BonusLines BonusLines::OfRunes(int32_t hero) {
    BonusLines lines;
    const Backpack& owned = Store<Backpack>();
    const HeroRuneWearInfo* worn = owned.GetHeroRuneWearInfo(hero);
    if (!worn) return lines;
    for (const int32_t id : worn->site_map.Values()) {
        if (const HeroRuneInfo* rune = owned.GetHeroRuneInfo(id)) lines.AddRune(rune->level, rune->buffs);
    }
    return lines;
}

BonusLines BonusLines::OfSouls(int32_t hero) {
    const FunctionOpening& functions = Store<FunctionOpening>();
    if (!functions.IsFunctionOpen(GameFunction::hero_souls) ||
        functions.IsFunctionOff(GameFunction::hero_souls))
        return {};
    const HeroCollection& heroes = Store<HeroCollection>();
    return OfSouls(hero, heroes.GetGveHeroCardLevel(hero) + 1, heroes.GetHeroSoulInfo(hero));
}

BonusLines BonusLines::OfSouls(int32_t hero, int32_t level, const HeroSoulInfo* info) {
    BonusLines lines;
    const CardConfigManager& config = CardConfigManager::Instance();
    const auto bought = static_cast<uint32_t>(info ? info->slot_unlock : 0);
    const std::vector<int32_t>& souls =
        FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::hero_soul);
    for (size_t slot = 0; slot < souls.size(); ++slot) {
        const HeroSoulVO* soul = config.GetHeroSoulVO(souls[slot]);
        const HeroSoulBuffPool* pool = soul ? config.GetHeroSoulBuffPoolVO(soul->base_trigger_id) : nullptr;
        const bool is_open = soul && (level >= soul->unlock_hero_lv || (bought >> (slot % 32) & 1) != 0);
        if (!pool || !is_open) continue;
        const int32_t whole = pool->value_range.empty() ? 0 : pool->value_range.front() / ten_thousand;
        const HeroSoulInfoItem* item =
            info ? info->hero_soul_item_dict.Find(static_cast<int32_t>(slot)) : nullptr;
        const int32_t more = SoulState::Of(item).Adds(souls[slot]);
        const Fixed value = Fixed(whole) + PartOf(more);
        const bool is_time = !pool->trigger_type.empty() && SoulTexts::IsTime(pool->trigger_type.front());
        lines.Add(pool->trigger_type, is_time ? value / frames_a_second : value,
                  pool->val_type == plain_number);
    }
    return lines;
}

BonusLines BonusLines::OfSoulsDrawn(int32_t hero) {
    return OfSoulsDrawn(Store<HeroCollection>().GetHeroSoulInfo(hero));
}

BonusLines BonusLines::OfSoulsDrawn(const HeroSoulInfo* info) {
    BonusLines lines;
    if (!info) return lines;
    for (const HeroSoulInfoItem& soul : info->hero_soul_item_dict.Values()) {
        for (const HeroSoulBuffInfo& buff : soul.soul_buff_list) {
            const auto* pool = CardConfigManager::Instance().GetHeroSoulBuffPoolVO(buff.buff_id);
            if (!pool) continue;
            const bool is_number = pool->val_type == plain_number;
            const Fixed value = PartOf(buff.buff_value);
            lines.Add(pool->trigger_type, is_number ? Fixed(value.ToLong()) : value, is_number);
        }
    }
    return lines;
}

BonusLines BonusLines::OfPetAccessories(int32_t suit) {
    BonusLines lines;
    const PetConfigManager& config = PetConfigManager::Instance();
    const Accessories& owned = Store<Accessories>();
    const PetPosAccessory* worn = owned.petAccessory.pet_suit_accessory.Find(suit);
    if (!worn) return lines;
    for (const int32_t id : worn->pos_to_accessory_map.Values()) {
        if (!owned.HasPetAccessory(id)) continue;
        const PetAccessoriesLevel* level = config.GetPetAccessoriesLevel(id, owned.GetPetAccessoryStar(id));
        for (const int32_t buff : FieldOf(level, &PetAccessoriesLevel::trigger_id)) {
            // Type 0 is a percentage, all others are written as plain numbers.
            if (const PetEquipBuffPoolVO* pool = config.GetPetEquipBuffPoolVO(buff))
                lines.Add(pool->trigger_type, ShownShareOf(*pool, level->trigger_ratio), pool->val_type != 0);
        }
    }
    return lines;
}

EquipTagPropertyPair::EquipTagPropertyPair(int32_t tag, std::vector<int32_t> trigger_types, int32_t buff_id)
    : tag(tag), propertyTypes(std::move(trigger_types)), templateBuffid(buff_id) {
    std::ranges::sort(propertyTypes);
}

namespace {

std::string ShownValue(const PetEquipBuffPoolVO& pool, const Fixed& value) {
    Fixed shown = pool.val_type == plain_number ? value : value / ten_thousand;
    if (IsFirst(pool.trigger_type, TriggerBuffType::add_summon_duartion_time)) shown /= frames_a_second;
    return engine::Concat(SoulTexts::Decimal(shown), SoulTexts::Unit(pool.val_type != 0));
}

}  // namespace

std::string TagPropertyToDesc(const EquipTagPropertyPair& key, const Fixed& value) {
    const PetEquipBuffPoolVO* pool = PetConfigManager::Instance().GetPetEquipBuffPoolVO(key.templateBuffid);
    if (!pool) return {};
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    return TextOf(pool->desc, {texts.GetStringOffset("PET_EQUIP_TYPE_0", key.tag), ShownValue(*pool, value)});
}

std::string ExtraPropertyToDesc(int32_t buff, const Fixed& value) {
    const PetEquipBuffPoolVO* pool = PetConfigManager::Instance().GetPetEquipBuffPoolVO(buff);
    return pool ? TextOf(pool->desc, {ShownValue(*pool, value)}) : "";
}

}  // namespace game
