#include "ui/battle/equipment/equipment_load_list_ui.h"

#include <vector>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(EquipmentLoadListItem, loadListUI, hero_icon, item_list);
FIELDS(EquipmentLoadListUI, title_text, btn_close, equipmentLoadListAdapter);

void EquipmentLoadListItem::SetData(int32_t hero_smid) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    if (!hero) return;
    if (hero->heroSkinData) SetAddressableRawImage(hero_icon, hero->heroSkinData->icon);
    int32_t place = 0;
    for (const auto& item : item_list) item->SetData(*hero, place++, loadListUI->sort);
}

void EquipmentLoadListUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btn_close, Bind<&EquipmentLoadListUI::Close>(this));
}

void EquipmentLoadListUI::Refresh(const PlayerInGameVO& me) {
    title_text->SetValue(
        TextOf(sort == Wearing::Sort::alchemy ? "ALCHEMY_OF_HEROES" : "EQUIPMENT_OF_HEROES"));
    const auto smids = me.heroInBattleSMID.GetReadOnlyArray();
    const std::vector<int32_t> heroes(smids.begin(), smids.end());
    FillLater(equipmentLoadListAdapter, [this, heroes] { equipmentLoadListAdapter->SetItems(heroes); });
}

}  // namespace game
