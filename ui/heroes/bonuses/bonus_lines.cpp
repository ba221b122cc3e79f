#include "ui/heroes/bonuses/bonus_lines.h"

#include <algorithm>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "base/string_data.h"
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

// What is left of the buff with so many ten-thousandths of it.
template <class Pool>
Fixed ShareOf(const Pool& pool, int32_t ratio) {
    const int64_t product = int64_t{pool.start_val} * ratio;
    const Fixed share = Fixed(product / ten_thousand) + PartOf(product % ten_thousand);
    return pool.val_type == plain_number ? share : share / ten_thousand;
}
// Of pets' things and runes; players are told the seconds of what lasts so many frames.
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

BonusLines BonusLines::OfAccessories(int32_t hero) {
    BonusLines lines;
    const CardConfigManager& config = CardConfigManager::Instance();
    const Accessories& owned = Store<Accessories>();
    const HeroAccessoryWearInfo* worn = owned.GetHeroAccessoryWearInfo(hero);
    if (!worn) return lines;
    for (const int32_t uid : worn->site_wear_infos.Values()) {
        const HeroAccessoryInfo* accessory = owned.GetHeroAccessoryInfoById(uid);
        const HeroAccessoriesLevelVO* level =
            accessory ? config.GetHeroAccessoriesLevel(accessory->config_id, accessory->star) : nullptr;
        for (const int32_t id : FieldOf(level, &HeroAccessoriesLevelVO::trigger_id)) {
            if (const HeroBuffPoolVO* pool = config.GetHeroBuffPoolVO(id))
                lines.Add(pool->trigger_type, ShareOf(*pool, level->trigger_ratio),
                          pool->val_type == plain_number);
        }
    }
    return lines;
}

BonusLines BonusLines::OfRunes(int32_t hero) {
    BonusLines lines;
    const Backpack& owned = Store<Backpack>();
    const HeroRuneWearInfo* worn = owned.GetHeroRuneWearInfo(hero);
    if (!worn) return lines;
    for (const int32_t id : worn->site_map.Values()) {
        const HeroRuneInfo* rune = owned.GetHeroRuneInfo(id);
        const PetRuneVO* level = rune ? rune->GetBaseRuneVo() : nullptr;
        if (!level) continue;
        for (const int32_t buff : rune->buffs) {
            if (const PetEquipBuffPoolVO* pool = PetConfigManager::Instance().GetPetEquipBuffPoolVO(buff))
                lines.Add(pool->trigger_type, ShownShareOf(*pool, level->trigger_ratio),
                          pool->val_type == plain_number);
        }
    }
    return lines;
}

BonusLines BonusLines::OfSouls(int32_t hero) {
    constexpr int32_t hero_soul = 23;  // a function
    BonusLines lines;
    const FunctionOpening& functions = Store<FunctionOpening>();
    if (!functions.IsFunctionOpen(hero_soul) || functions.IsFunctionOff(hero_soul)) return lines;
    const CardConfigManager& config = CardConfigManager::Instance();
    const HeroCollection& heroes = Store<HeroCollection>();
    const HeroSoulInfo* info = heroes.GetHeroSoulInfo(hero);
    const auto bought = static_cast<uint32_t>(info ? info->slot_unlock : 0);
    const std::vector<int32_t>& souls =
        FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::hero_soul);
    for (size_t slot = 0; slot < souls.size(); ++slot) {
        const HeroSoulVO* soul = config.GetHeroSoulVO(souls[slot]);
        const HeroSoulBuffPool* pool = soul ? config.GetHeroSoulBuffPoolVO(soul->base_trigger_id) : nullptr;
        const bool is_open = soul && (heroes.GetGveHeroCardLevel(hero) + 1 >= soul->unlock_hero_lv ||
                                      (bought >> (slot % 32) & 1) != 0);
        if (!pool || !is_open) continue;
        Fixed value = pool->value_range.empty() ? 0 : pool->value_range.front() / ten_thousand;
        if (const HeroSoulInfoItem* item = heroes.GetHeroSoulInfo(hero, static_cast<int32_t>(slot))) {
            const int32_t places =
                std::min(soul->trigger_num, static_cast<int32_t>(item->soul_buff_list.size()));
            for (int32_t place = 0; place < places; ++place) {
                if ((static_cast<uint32_t>(item->unlock) >> (place % 32) & 1) != 0)
                    value += PartOf(
                        SystemConfigManager::Instance().GetHeroSoulExtraValue(place, soul->base_trigger_id));
            }
        }
        lines.Add(pool->trigger_type, value, pool->val_type == plain_number);
    }
    return lines;
}

BonusLines BonusLines::OfSoulsDrawn(int32_t hero) {
    BonusLines lines;
    const HeroSoulInfo* info = Store<HeroCollection>().GetHeroSoulInfo(hero);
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
            // Only what is a share is written as one.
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

std::string TagPropertyToDesc(const EquipTagPropertyPair& key, const Fixed& value) {
    const PetEquipBuffPoolVO* pool = PetConfigManager::Instance().GetPetEquipBuffPoolVO(key.templateBuffid);
    if (!pool) return {};
    Fixed shown = pool->val_type == plain_number ? value : value / ten_thousand;
    if (IsFirst(pool->trigger_type, TriggerBuffType::add_summon_duartion_time)) shown /= frames_a_second;
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const std::string number = engine::Concat(SoulTexts::Decimal(shown), pool->val_type == 0 ? "%" : "");
    return texts.GetString(pool->desc, {texts.GetStringOffset("PET_EQUIP_TYPE_0", key.tag), number});
}

}  // namespace game
