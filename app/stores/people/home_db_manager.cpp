#include "app/stores/people/home_db_manager.h"

namespace game {

void HomeShowHeroInfo::UpdateHeroInfo(const S2C_OthersHomeHeroInfo& hero) {
    for (const HomeHeroAccessoryInfo& accessory : hero.accessory_infos) {
        accessory_wear_infos[accessory.site] = accessory;
    }
    for (const auto& [key, card] : hero.element_cards) {
        HomeHeroElementCardInfo& shown = element_card_wear_infos[key];
        shown.pid = card.pid;
        shown.color = card.color;
        shown.level = card.level;
        for (const auto& [slot, accessory] : card.accessorys) shown.accessorys[slot] = accessory;
    }
}

void HomeDBManager::UpdateShowHeres(const tolvi::OrderedMap<int32_t, HomeShowVO>& hero_dict) {
    for (const auto& [slot, shown] : hero_dict) show_heros[slot].UpdateHeroInfo(shown.hero_info);
}

}  // namespace game
