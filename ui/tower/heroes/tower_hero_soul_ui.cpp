#include "ui/tower/heroes/tower_hero_soul_ui.h"

#include "app/stores/tower/tower_db_manager.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

SoulRow::Shown TowerHeroSoulUI::SoulAt(int32_t soul, int32_t slot) const {
    const TowerInfo& climb = TowerDBManager::Instance().towerInfo;
    // Souls belong to the hero himself, not to one of his skins.
    const int32_t owner = FieldOf(CardConfigManager::Instance().GetHeroSoulVO(soul), &HeroSoulVO::hero_id);
    TowerHeroSoulInfo known;
    climb.GetHeroSoulInfo(Hero(), known);
    return {.soul = soul,
            .hero_level = climb.GetHeroLevel(owner) + 1,
            .is_open = (static_cast<uint32_t>(known.slot_unlock) >> slot & 1) != 0,
            .state = SoulState::Of(climb.GetHeroSoulInfo(owner, slot))};
}

// With its effect as on its card: without what its places add.
void TowerHeroSoulUI::ShowSoul(const SoulRow::Shown& soul) {
    ShownSoulsUI::ShowSoul(soul);
    soulInfoUI->base_buff_text->SetValue(SoulTexts::DescribeSoul(soul.soul, {}));
}

}  // namespace game
