#include "battle/players/hero_info_vo.h"

#include <algorithm>

#include "battle/loop/mode_family.h"
#include "config/constants/system_config_id.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

using engine::Fixed;

namespace {

constexpr int32_t plain_number = 1;  // kinds of values
constexpr int32_t grants_trigger = 2;

// Tables hold most values in ten-thousandths.
Fixed PartOf(int32_t value) {
    return Fixed(value) / 10000;
}
Fixed ValueOf(int32_t value, int32_t val_type) {
    return val_type == plain_number ? Fixed(value) : PartOf(value);
}

void AddTrigger(std::vector<int32_t>& triggers, int32_t trigger) {
    if (trigger != -1) triggers.push_back(trigger);
}

void AddBuffs(std::vector<HeroSoulBuffVO>& buffs, const std::vector<int32_t>& types, Fixed value) {
    for (const int32_t type : types) buffs.push_back({static_cast<TriggerBuffType>(type), value});
}

template <class Row>
const Row& NearestOf(const tolvi::Rows<Row>& rows, int32_t position) {
    static const Row none{};
    const Row* row = NearestRow(rows, position);
    return row ? *row : none;
}

}  // namespace

HeroInfoVO::HeroInfoVO(int32_t skin_id, int32_t level, int32_t quality)
    : skin_id(skin_id), level(level), quality(quality) {
    const GveHeroLevelProperty* hero = CardConfigManager::Instance().GetHeroProperty(skin_id);
    if (!hero) return;
    const HeroLevelDataPropertyVO& by_level = NearestOf(hero->level_property, level);
    const GveHeroDataPropertyVO& by_quality = NearestOf(hero->property, quality);
    const GveHeroDataPropertyVO& at_first = NearestOf(hero->property, 0);
    // How much of the quality counts between players, in percent.
    const int32_t pvp_part =
        FieldOf(SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::PVP_ATTRIBUTE_CORRECTION),
                &SystemVO::intvalue);

    const auto grow = [&](HeroStats::ByStar HeroStats::*stat, const auto& base,
                          Fixed HeroLevelDataPropertyVO::*level_growth,
                          Fixed GveHeroDataPropertyVO::*quality_growth) {
        for (size_t star = 0; star < (stats.*stat).size(); ++star) {
            const Fixed value = ItemAt(base, static_cast<int32_t>(star));
            const Fixed with_quality = value * (1 + by_quality.*quality_growth);
            const Fixed without = value * (1 + at_first.*quality_growth);
            (stats.*stat)[star] = value * (1 + by_level.*level_growth) * (1 + by_quality.*quality_growth);
            (pvp_stats.*stat)[star] = without + (with_quality - without) * pvp_part / 100;
        }
    };
#define GROW(stat) \
    grow(&HeroStats::stat, hero->stat, &HeroLevelDataPropertyVO::stat, &GveHeroDataPropertyVO::stat)
    GROW(base_damage);
    GROW(strength);
    GROW(agility);
    GROW(intelligence);
    GROW(mp);
    GROW(attack_speed);
    GROW(critical_hit_rate);
    GROW(skill_critical_hit_rate);
    GROW(critical_hit_damage);
    GROW(skill_critical_hit);
#undef GROW
}

HeroInfoVO::HeroInfoVO(const S2C_BattleHeroInfo& hero) : HeroInfoVO(hero.id, hero.level, hero.quality) {
    SetHeroEquipInfo(hero.hero_equip_additions);
    SetHeroAccessoriesInfo(hero.property_additions);
    SetHeroRuneInfo(hero.rune_property_additions);
    SetHeroTriggers(hero.triggers);
    SetWingInfo(hero.hero_wing_info);
    SetEquipPartInfo(hero.hero_cell_level_map);
}

const HeroStats& HeroInfoVO::StatsIn(GameMode mode) const {
    return IsMode(mode, ModeFamily::versus) ? pvp_stats : stats;
}

void SetEquipCustomBuff(EquipCustomBuffs& buffs, const S2C_GveEquipBattle& equipment) {
    for (const S2C_GveEquipBuff& buff : equipment.buffs) {
        const PetEquipBuffPoolVO* pool = PetConfigManager::Instance().GetPetEquipBuffPoolVO(buff.buf);
        if (!pool) continue;
        std::vector<HeroSoulBuffVO>& of_style = buffs[buff.type];
        for (const int32_t number : pool->trigger_type) {
            const auto type = static_cast<TriggerBuffType>(number);
            const auto same = std::find_if(of_style.begin(), of_style.end(), [&](const HeroSoulBuffVO& one) {
                return one.trigger_type == type;
            });
            const Fixed value = ValueOf(buff.val, pool->val_type);
            if (same == of_style.end()) {
                of_style.push_back({type, value});
            } else {
                same->buff_value += value;
            }
        }
    }
}

int32_t ReachedSuitStep(const std::vector<int32_t>& needed, int32_t worn) {
    auto step = static_cast<int32_t>(needed.size()) - 1;
    while (step >= 0 && ItemAt(needed, step) > worn) --step;
    return step;
}

void HeroInfoVO::SetHeroEquipInfo(const std::vector<S2C_GveEquipBattle>& equips) {
    const PetConfigManager& table = PetConfigManager::Instance();
    SuitPieces suits;
    for (const S2C_GveEquipBattle& equip : equips) {
        if (equip.id != -1) {
            const GveNewEquipVO* config = table.GetNewEquipVO(equip.id);
            equip_list.push_back(
                {equip.id, FieldOr(config, &GveNewEquipVO::base_trigger_id, -1), equip.trigger_id});
            if (config && config->suit_id != -1) ++suits[config->suit_id];
        }
        SetEquipCustomBuff(equip_custom_buff_dict, equip);
    }
    for (const auto& [suit_id, worn] : suits) {
        const GveNewEquipSuitVO* suit = table.GetHeroEquipSuitVO(suit_id);
        const int32_t step = suit ? ReachedSuitStep(suit->number, worn) : -1;
        if (step < 0) continue;
        const std::vector<int32_t>& triggers = ItemAt(suit->trigger_id, step);
        equip_suit_buff_list.insert(equip_suit_buff_list.end(), triggers.begin(), triggers.end());
        for (const int32_t id : ItemAt(suit->fetter, step)) {
            const ActiveFetterVO* bond = table.GetActiveFetterVO(id);
            if (!bond || bond->hero_original_id != HeroUtils::GetHeroOriginalId(skin_id)) continue;
            if (!Has(active_fetter, bond->fetter)) active_fetter.push_back(bond->fetter);
        }
    }
}

void HeroInfoVO::SetHeroRuneInfo(const std::vector<S2C_GveEquipBattle>& runes) {
    for (const S2C_GveEquipBattle& rune : runes) {
        for (const S2C_GveEquipBuff& buff : rune.buffs) {
            if (const auto* pool = PetConfigManager::Instance().GetPetEquipBuffPoolVO(buff.buf)) {
                AddBuffs(hero_rune_buff_list, pool->trigger_type, ValueOf(buff.val, pool->val_type));
            }
        }
    }
}

// One that is not stamped, or is for heroes of another style, is only seen.
void HeroInfoVO::SetWingInfo(const S2C_WingShowInfo& info) {
    if (info.wing_id == 0) return;
    const bool is_stamped = info.stamp_level != -1;
    wear_wing_info = {info.wing_id, is_stamped ? info.stamp_quality : 1, is_stamped ? info.stamp_level : 0};
    const WingConfigManager& wings = WingConfigManager::Instance();
    const WingVO* wing = wings.GetWingVOById(info.wing_id);
    const WingPlumageVO* plumage = wing ? wings.GetWingPlumageVOById(wing->plumage_id) : nullptr;
    const auto style = static_cast<uint32_t>(
        FieldOf(HeroConfigManager::Instance().GetHeroData(skin_id), &HeroDataVO::hero_style));
    if (!is_stamped || !plumage || (style >> (wing->hero_type & 31) & 1) == 0) return;

    for (const int32_t attribute : plumage->base_attribute) {
        const WingBaseAttributeVO* row =
            wings.GetWingBaseAttributeVO(attribute, info.stamp_quality, info.stamp_level);
        if (row) AddBuffs(hero_rune_buff_list, row->type, ValueOf(row->value, row->val_type));
    }
    SetHeroTriggers(wings.GetQualityExtraTriggerList(wing->plumage_id, info.stamp_quality));
    const WingQualityUpVO* quality_row = wings.GetWingQualityUpVOByQuality(info.stamp_quality);
    const WingSkillLevelVO* skill =
        quality_row ? wings.GetWingSkillLevelVOByLevel(plumage->skill_id, quality_row->skill_level) : nullptr;
    if (skill) hero_trigger_list.push_back(skill->trigger_id);
    for (const int32_t id : info.stamp_subjoin_arr) {
        AddTrigger(hero_trigger_list,
                   FieldOr(wings.GetWingAddBuffPoolVOById(id), &WingAddBuffPoolVO::trigger_id, -1));
    }
}

void HeroInfoVO::SetEquipPartInfo(const tolvi::OrderedMap<int32_t, int32_t>& level_map) {
    const HeroEquipPartConfigManager& parts = HeroEquipPartConfigManager::Instance();
    const auto apply = [&](int32_t buff_id) {
        const HeroEquipPartBuffPoolVO* buff = parts.TryGetBuffVO(buff_id);
        if (!buff) return;
        if (buff->trigger_id != -1) {
            hero_trigger_list.push_back(buff->trigger_id);
        } else {
            AddBuffs(hero_rune_buff_list, buff->trigger_type, ValueOf(buff->value, buff->val_type));
        }
    };
    int32_t total = 0;
    for (const PetEquipPosVO& position : PetConfigManager::Instance().GetEquipPosList()) {
        const int32_t* part_level = level_map.Find(position.id);
        if (!part_level || *part_level <= 0) continue;
        total += *part_level;
        const auto* row = parts.TryGetPropertyVO(HeroUtils::GetHeroOriginalId(skin_id), position.id);
        if (!row) continue;
        apply(ItemAt(row->base_buff_ids, *part_level - 1));
        const auto reached = std::find_if(row->break_buff.rbegin(), row->break_buff.rend(),
                                          [&](const auto& step) { return ItemAt(step, 0) <= *part_level; });
        if (reached != row->break_buff.rend()) apply(ItemAt(*reached, 1));
    }
    for (const HeroEquipPartLevelBuffVO& step : parts.GetLevelBuffVOs()) {
        if (total >= step.level) apply(step.buff_id);
    }
}

void HeroInfoVO::SetHeroAccessoriesInfo(const std::vector<S2C_GveEquipBattle>& accessories) {
    for (const S2C_GveEquipBattle& accessory : accessories) {
        for (const S2C_GveEquipBuff& buff : accessory.buffs) {
            const HeroBuffPoolVO* pool = CardConfigManager::Instance().GetHeroBuffPoolVO(buff.buf);
            if (!pool) continue;
            if (pool->val_type == grants_trigger && pool->trigger_id != -1) {
                hero_trigger_list.push_back(pool->trigger_id);
            } else {
                AddBuffs(hero_accessories_buff_list, pool->trigger_type, ValueOf(buff.val, pool->val_type));
            }
        }
    }
}

void HeroInfoVO::SetHeroSoulBaseInfo(bool hero_soul_unlock, int32_t slot_unlock) {
    if (!hero_soul_unlock) return;
    const CardConfigManager& cards = CardConfigManager::Instance();
    const std::vector<int32_t>& souls =
        FieldOf(HeroConfigManager::Instance().GetHeroData(skin_id), &HeroDataVO::hero_soul);
    for (size_t slot = 0; slot < souls.size(); ++slot) {
        const HeroSoulVO* soul = cards.GetHeroSoulVO(souls[slot]);
        if (!soul) continue;
        const bool was_bought = (static_cast<uint32_t>(slot_unlock) >> (slot % 32) & 1) != 0;
        if (!was_bought && level + 1 < soul->unlock_hero_lv) continue;
        if (const HeroSoulBuffPool* pool = cards.GetHeroSoulBuffPoolVO(soul->base_trigger_id)) {
            AddBuffs(hero_soul_buff_list, pool->trigger_type, PartOf(ItemAt(pool->value_range, 0)));
        }
    }
}

void HeroInfoVO::SetHeroSoulInfo(bool hero_soul_unlock, const S2C_HeroSoulBattleItem& soul) {
    if (!hero_soul_unlock) return;
    for (const S2C_HeroSoulBuffBattle& buff : soul.buffs) {
        if (const HeroSoulBuffPool* pool = CardConfigManager::Instance().GetHeroSoulBuffPoolVO(buff.id)) {
            AddBuffs(hero_soul_buff_list, pool->trigger_type, PartOf(buff.val));
        }
    }
}

void HeroInfoVO::SetHeroTriggers(const std::vector<int32_t>& triggers) {
    hero_trigger_list.insert(hero_trigger_list.end(), triggers.begin(), triggers.end());
}

}  // namespace game
