#include "ui/battle/equipment/equipment_desc_ui.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/equipment/equipment_advice.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(EquipmentDescUI, face, name_icon, effect, compare, desc, close_button);

void EquipmentDescUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&EquipmentDescUI::Close>(this));
}

void EquipmentDescUI::Show(const EquipmentLook& look) {
    Object().SetActive(look.IsKnown());
    face->Show(look);
    name_icon->SetValue(look.name);
    name_icon->SetColor(look.Color());
    const std::string what = look.Effect();
    effect->SetValue(what);
    desc->SetValue(look.text == what ? "" : look.text);
    compare->SetValue("");
}

void EquipmentDescUI::SetData(const Equipment& item, int32_t hero_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!item || !me) return Close();
    Show(EquipmentLook::Of(*item));
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    const EquipmentAdvice advice = !hero ? EquipmentAdvice::Best(*me, *item)
                                   : hero->equipment_backpack.Contains(item)
                                       ? EquipmentAdvice::Worn(*hero, *item)
                                       : EquipmentAdvice::For(*me, *hero, *item);
    compare->SetValue(advice.Text());
    compare->SetColor(advice.IsGood() ? engine::look::good : engine::look::note);
}

}  // namespace game
