#include "ui/heroes/bonuses/equipment_bonus.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "base/ordered_map.h"
#include "config/constants/trigger_buff_type.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"

namespace game {

using engine::Fixed;

namespace {

constexpr int32_t none = -1;

// Some pieces raise the hero's main attribute; a hero with all three gets half of each.
void AddByStyle(int32_t hero, const Fixed& value, bool is_number, BonusLines& lines) {
    constexpr int32_t attributes[] = {static_cast<int32_t>(TriggerBuffType::add_strength),
                                      static_cast<int32_t>(TriggerBuffType::add_agility),
                                      static_cast<int32_t>(TriggerBuffType::add_ntelligence)};
    constexpr int32_t all_of_them = 3;  // a style
    const int32_t styles = FieldOf(HeroConfigManager::Instance().GetHeroData(hero), &HeroDataVO::hero_style);
    const auto has = [styles](int32_t style) { return (styles >> style & 1) != 0; };
    for (int32_t style = 0; style < all_of_them; ++style) {
        if (has(style)) return lines.Add({attributes[style]}, value, is_number);
    }
    if (has(all_of_them)) lines.Add({std::begin(attributes), std::end(attributes)}, value / 2, is_number);
}

void AddPiece(int32_t hero, const PetEquipBuffPoolVO& buff, BonusLines& lines) {
    constexpr int32_t by_style = 99, plain_number = 1, ten_thousand = 10'000, frames_a_second = 30;
    const bool is_number = buff.val_type == plain_number;
    const Fixed value = is_number ? Fixed(buff.start_val) : Fixed(buff.start_val) / ten_thousand;
    const bool is_time =
        !buff.trigger_type.empty() &&
        buff.trigger_type.front() == static_cast<int32_t>(TriggerBuffType::add_summon_duartion_time);
    for (const int32_t type : buff.trigger_type) {
        if (type == by_style) {
            AddByStyle(hero, value, is_number, lines);
        } else {
            lines.Add({type}, is_time ? value / frames_a_second : value, is_number);
        }
    }
}

// Adds the text of the largest part of the suit that `count` pieces complete.
void TellOfSuit(int32_t id, int32_t count, std::vector<std::string>& texts) {
    const GveNewEquipSuitVO* suit = PetConfigManager::Instance().GetHeroEquipSuitVO(id);
    if (!suit) return;
    for (size_t i = std::min(suit->number.size(), suit->desc.size()); i-- > 0;) {
        if (suit->number[i] > count) continue;
        texts.push_back(TextOf(suit->desc[i]));
        return;
    }
}

}  // namespace

EquipmentBonus EquipmentBonus::Of(int32_t hero, const std::vector<S2C_GveEquip>& worn) {
    const PetConfigManager& config = PetConfigManager::Instance();
    EquipmentBonus bonus;
    tolvi::OrderedMap<int32_t, int32_t> suits;                      // pieces of each
    std::vector<std::pair<int32_t, Fixed>> extras;                  // by buff
    std::vector<std::pair<EquipTagPropertyPair, Fixed>> by_styles;  // of heroes
    const auto add = [](auto& sums, const auto& key, const Fixed& value) {
        const auto known = std::ranges::find(sums, key, [](const auto& sum) { return sum.first; });
        known == sums.end() ? void(sums.emplace_back(key, value)) : void(known->second += value);
    };
    for (const S2C_GveEquip& piece : worn) {
        const GveNewEquipVO* equip = config.GetNewEquipVO(piece.id);
        if (!equip) continue;
        if (const PetEquipBuffPoolVO* base = config.GetPetEquipBuffPoolVO(equip->base_buff_id))
            AddPiece(hero, *base, bonus.base);
        const auto drawn = std::ranges::find(equip->trigger_id, piece.trigger_id);
        const auto place = static_cast<size_t>(drawn - equip->trigger_id.begin());
        if (piece.trigger_id != none && place < std::min(equip->trigger_id.size(), equip->buf_id.size())) {
            const int32_t buff = equip->buf_id[place];
            add(extras, buff, FieldOf(config.GetPetEquipBuffPoolVO(buff), &PetEquipBuffPoolVO::start_val));
        }
        for (const S2C_GveEquipBuff& buff : piece.buffs) {
            const auto& types =
                FieldOf(config.GetPetEquipBuffPoolVO(buff.buf), &PetEquipBuffPoolVO::trigger_type);
            add(by_styles, EquipTagPropertyPair(buff.type, types, buff.buf), buff.val);
        }
        if (equip->suit_id > 0) suits[equip->suit_id] += 1;
    }
    for (const auto& [suit, count] : suits) TellOfSuit(suit, count, bonus.texts);
    for (const auto& [buff, value] : extras) bonus.texts.push_back(ExtraPropertyToDesc(buff, value));
    for (const auto& [key, value] : by_styles) bonus.texts.push_back(TagPropertyToDesc(key, value));
    std::erase(bonus.texts, "");  // buffs that the tables don't have
    return bonus;
}

}  // namespace game
