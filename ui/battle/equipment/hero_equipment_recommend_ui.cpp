#include "ui/battle/equipment/hero_equipment_recommend_ui.h"

#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/notices/battle_all_tips_ui.h"

namespace game {

FIELDS(HeroEquipmentRecommendItem, face, name_text);
FIELDS(HeroEquipmentRecommendUI, desc_text, close_button, item_list);

void HeroEquipmentRecommendItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&HeroEquipmentRecommendItem::TipsClick>(this);
}

void HeroEquipmentRecommendItem::SetData(int32_t equip_id) {
    equip_id_ = equip_id;
    const EquipmentLook look = EquipmentLook::OfConfig(equip_id);
    face->Show(look);
    name_text->SetValue(look.name);
    name_text->SetColor(look.Color());
}

void HeroEquipmentRecommendItem::TipsClick() const {
    if (const BattleHud* hud = BattleHud::Current()) hud->battleAllTipsUI->ShowEquipTips(equip_id_, face);
}

void HeroEquipmentRecommendUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroEquipmentRecommendUI::Close>(this));
}

void HeroEquipmentRecommendUI::OnHide() {
    EVENT_DEFINE::EQUIP_RECOMMEND_TIP.Raise(-1);
    BasicUIScreen::OnHide();
}

void HeroEquipmentRecommendUI::Open(const LineupEquipsVO& equips) {
    Object().SetActive(true);
    desc_text->SetValue(TextOf(equips.recommend_desc));
    FillLater(
        item_list, [this, ids = equips.equip_id] { item_list->SetItems(ids); }, Then::ToStart);
    EVENT_DEFINE::EQUIP_RECOMMEND_TIP.Raise(equips.hero_id);
}

}  // namespace game
