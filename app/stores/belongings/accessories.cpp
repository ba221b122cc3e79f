#include "app/stores/belongings/accessories.h"

#include "app/stores/lookups.h"
#include "config/managers/heroes/hero_utils.h"

namespace game {

HeroAccessoryWearInfo::HeroAccessoryWearInfo(const S2C_HeroAccessoryWearInfo& info) : hero_id(info.hero_id) {
    for (const S2C_HeroAccessoryWearSiteInfo& site : info.site_wear_infos) {
        site_wear_infos[site.site] = site.accessory_uid;
    }
}

void HeroAccessory::UpdateData(const S2C_HeroAccessoryPackage& package, const HeroElementCard& cards) {
    bag_map.Clear();
    for (const HeroAccessoryInfo& accessory : package.accessorys) bag_map[accessory.uid] = accessory;

    wear_map.Clear();
    wearingList.clear();
    wear_accessory_to_hero_dict.Clear();
    for (const S2C_HeroAccessoryWearInfo& info : package.wear_infos) {
        wear_map[info.hero_id] = HeroAccessoryWearInfo(info);
        for (const S2C_HeroAccessoryWearSiteInfo& site : info.site_wear_infos) {
            wearingList.push_back(site.accessory_uid);
            wear_accessory_to_hero_dict[site.accessory_uid] = info.hero_id;
        }
    }
    UpdateFreeConfigNum(cards);
}

void HeroAccessory::UpdateFreeConfigNum(const HeroElementCard& cards) {
    free_config_num.Clear();
    for (const auto& [uid, accessory] : bag_map) {
        const bool is_free =
            !wear_accessory_to_hero_dict.Has(uid) && !cards.wear_accessory_to_hero_dict.Has(uid);
        if (accessory.star != 1 || !is_free) continue;
        int32_t& most = free_config_num[accessory.config_id];
        most = std::max(most, accessory.cur_num);
    }
}

int32_t HeroAccessory::TryGetWearAccessoryHeroId(int32_t uid) const {
    return ValueOf(wear_accessory_to_hero_dict, uid);
}

const HeroAccessoryWearInfo* HeroAccessory::GetHeroAccessoryWearInfo(int32_t uid) const {
    for (const auto& [hero_id, wear] : wear_map) {
        for (const int32_t worn : wear.site_wear_infos.Values()) {
            if (worn == uid) return &wear;
        }
    }
    return nullptr;
}

void HeroElementCard::UpdateData(const S2C_ElementCardPackage& package) {
    card_map = package.card_infos;
    wear_map = package.hero_id_to_wear_info;
    unwear_to_hero_count = package.hero_id_to_unwear_count;

    wear_element_card_list.clear();
    wear_accessory_list.clear();
    wear_element_card_to_hero_dict.Clear();
    wear_accessory_to_hero_dict.Clear();
    for (const auto& [hero_id, wear] : wear_map) {
        for (const ElementCardWearInfo& card : wear.site_to_wear_info.Values()) {
            wear_element_card_list.push_back(card.uid);
            wear_element_card_to_hero_dict[card.uid] = hero_id;
            for (const int32_t accessory : card.site_to_accessory_id.Values()) {
                wear_accessory_list.push_back(accessory);
                wear_accessory_to_hero_dict[accessory] = hero_id;
            }
        }
    }
}

const HeroElementCardWearInfo* HeroElementCard::TryGetWearElementCardInfo(int32_t hero_id) const {
    return wear_map.Find(HeroUtils::GetHeroOriginalId(hero_id));
}
int32_t HeroElementCard::TryGetWearElementCardHeroId(int32_t uid) const {
    return ValueOf(wear_element_card_to_hero_dict, uid);
}
int32_t HeroElementCard::TryGetWearAccessoryHeroId(int32_t accessory_uid) const {
    return ValueOf(wear_accessory_to_hero_dict, accessory_uid);
}
int32_t HeroElementCard::TryGetUnWearElementCartCost(int32_t hero_id) const {
    return ValueOf(unwear_to_hero_count, hero_id);
}

void WingPackage::UpdateData(const S2C_WingPackage& package) {
    *this = {};
    for (const auto& [key, wing] : package.wing_inlay_map) {
        wingMap.Add(key, {wing.wing_id, wing.inlay_stamp_uid, wing.inlay_hero_id});
        if (wing.inlay_hero_id > 0) heroWingMap[wing.inlay_hero_id] = wing.wing_id;
    }
    for (const auto& [key, plumage] : package.wing_stamp_map) {
        plumageMap.Add(key, {key, plumage.stamp_config_id, plumage.quality, plumage.level,
                             plumage.subjoin_arr, plumage.locked_subjoin_type_arr});
    }
}

JadeInfo::JadeInfo(const S2C_JadeInfo& info)
    : config_id(info.config_id),
      locked(info.locked),
      unsealed(info.unsealed),
      shape_type(info.shape_type),
      fixed_buff_ids(info.fixed_buff_ids) {
    for (const auto& [slot, extra] : info.slot_index_to_info) {
        slot_index_to_buff_id.Add(slot, extra.buff_id);
        buff_same_quality_times.Add(slot, extra.same_quality_times);
    }
}

JadeWearInfo::JadeWearInfo(const S2C_JadeWearInfos& infos) : jade_skill_uid_list(infos.jade_uids) {
    for (const S2C_JadeWearInfo& jade : infos.wear_infos) {
        wear_map[jade.uid] = {ItemAt(jade.pos, 0), ItemAt(jade.pos, 1)};
    }
}

void JadePackage::UpateData(const S2C_JadePackage& package) {
    jade_map = MapOf<JadeInfo>(package.uid_to_jade_info);
    jade_wear_map = MapOf<JadeWearInfo>(package.hero_id_to_wear_infos);
    wear_jade_list.clear();
    wear_jade_to_hero_dict.Clear();
    for (const auto& [hero_id, infos] : package.hero_id_to_wear_infos) {
        for (const S2C_JadeWearInfo& jade : infos.wear_infos) {
            wear_jade_list.push_back(jade.uid);
            wear_jade_to_hero_dict[jade.uid] = hero_id;
        }
    }
}

int32_t Accessories::GetPetAccessoryStar(int32_t id) const {
    return FieldOf(petAccessory.bag_map.Find(id), &PetAccessoryItem::star);
}
const HeroAccessoryWearInfo* Accessories::GetHeroAccessoryWearInfo(int32_t skin_id) const {
    return heroAccessory.wear_map.Find(HeroUtils::GetHeroConfigId(skin_id));
}
int32_t Accessories::GetHeroWing(int32_t hero_id) const {
    return ValueOr(wingPackage.heroWingMap, hero_id, -1);
}

}  // namespace game
