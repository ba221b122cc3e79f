#include "ui/tower/heroes/tower_hero_accessories_ui.h"

#include "app/stores/tower/tower_db_manager.h"

namespace game {

std::optional<ShownAccessory> TowerHeroAccessoriesUI::Worn(int32_t hero, int32_t site) const {
    const auto* wears = TowerDBManager::Instance().towerInfo.GetHeroAccessoryWearInfo(hero);
    const TowerHeroAccessoryInfo* piece = wears ? wears->site_wear_infos.Find(site) : nullptr;
    if (!piece) return {};
    return ShownAccessory{piece->config_id, piece->star};
}

void TowerHeroAccessoriesUI::Press(int32_t site) {
    if (Worn(Hero(), site)) ChooseItem(site);
}

}  // namespace game
