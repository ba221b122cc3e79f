#include "battle/players/hero_info_vo.h"

#include "config/constants/system_config_id.h"
#include "config/managers/card_config_manager.h"
#include "config/managers/hero_config_manager.h"
#include "config/managers/system_config_manager.h"

namespace game {

using engine::Fixed;

namespace {

constexpr int32_t plain_number = 1;  // kinds of values
constexpr int32_t grants_trigger = 2;

// Tables hold most values in ten-thousandths.
Fixed PartOf(int32_t value) {
    return Fixed(value) / 10000;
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

const HeroStats& HeroInfoVO::StatsIn(GameMode mode) const {
    const bool is_pvp =
        (mode >= GameMode::pvp_1v1 && mode <= GameMode::angle_and_demon) || mode == GameMode::pvp_train;
    return is_pvp ? pvp_stats : stats;
}

void HeroInfoVO::SetHeroAccessoriesInfo(const std::vector<S2C_GveEquipBattle>& accessories) {
    for (const S2C_GveEquipBattle& accessory : accessories) {
        for (const S2C_GveEquipBuff& buff : accessory.buffs) {
            const HeroBuffPoolVO* pool = CardConfigManager::Instance().GetHeroBuffPoolVO(buff.buf);
            if (!pool) continue;
            if (pool->val_type == grants_trigger && pool->trigger_id != -1) {
                hero_trigger_list.push_back(pool->trigger_id);
            } else {
                AddBuffs(hero_accessories_buff_list, pool->trigger_type,
                         pool->val_type == plain_number ? Fixed(buff.val) : PartOf(buff.val));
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
