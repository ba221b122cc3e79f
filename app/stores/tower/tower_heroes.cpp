#include "app/stores/tower/tower_heroes.h"

#include <algorithm>

#include "config/constants/battle_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

const HeroDataVO* InBattle(int32_t skin) {
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    return heroes.GetHeroData(heroes.GetSpecialHeroBattleId(skin));
}

}  // namespace

void TowerHeroInfo::UpdateHeroInfo(const S2C_TowerHeroInfo& info) {
    star = info.star;
    equipment_backpack = info.wearing_equips;
    equipment_pos.Clear();
    for (const auto& [slot, id] : info.wearing_equips) equipment_pos[id] = slot;
}

int32_t TowerHeroInfo::SlotCount() const {
    return std::min(BATTLE_DEFINE::HERO_MAX_EQUIP_NUM, FieldOf(InBattle(skin_id), &HeroDataVO::equip_max));
}

int32_t TowerHeroInfo::OpenSlotCount() const {
    return std::min(star + FieldOf(InBattle(skin_id), &HeroDataVO::equip_default), SlotCount());
}

int32_t TowerHeroInfo::GetEmptyIndex() const {
    for (int32_t slot = 0; slot < SlotCount(); ++slot) {
        if (!equipment_backpack.Has(slot)) return slot;
    }
    return -1;
}

void TowerHeroSoulInfo::UpdateHeroSoulInfo(const S2C_HeroSoulInfo& info) {
    slot_unlock = info.slot_unlock;
    hero_soul_item_dict.Clear();
    for (const auto& [slot, item] : info.pos_map) {
        TowerHeroSoulInfoItem& soul = hero_soul_item_dict[slot];
        soul.unlock = item.unlock;
        soul.lock_info = item.lock_info;
        for (const S2C_HeroSoulBuff& buff : item.buffs)
            soul.soul_buff_list.push_back({buff.id, buff.val, buff.score});
    }
}

void TowerHeroAccessoryWearInfo::UpdateHeroAccessoryInfo(
    const std::vector<S2C_HeroAccessoryCommonInfo>& infos) {
    site_wear_infos.Clear();
    for (const S2C_HeroAccessoryCommonInfo& info : infos)
        site_wear_infos[info.site] = {info.config_id, info.star};
}

void TowerElementCardInfo::UpdateElementCardInfo(
    const tolvi::OrderedMap<int32_t, S2C_ElementCardSimpleInfo>& infos) {
    site_wear_infos.Clear();
    for (const auto& [site, info] : infos) {
        TowerElementCardWarInfo& card = site_wear_infos[site];
        card = {info.pid, info.color, info.level, {}};
        for (const auto& [place, accessory] : info.accessorys)
            card.accessory_war_info[place] = {accessory.config_id, accessory.star};
    }
}

TowerOwnedHeroInfo::TowerOwnedHeroInfo(const S2C_TowerOwnedHeroInfo& info)
    : skin_id(info.id), level(info.max_level), quality(info.quality) {
    soulInfo.UpdateHeroSoulInfo(info.soul_info);
    accessoryInfo.UpdateHeroAccessoryInfo(info.site_wear_infos);
    elementCardInfo.UpdateElementCardInfo(info.element_card_wear_info);
}

}  // namespace game
