#include "ui/battle/equipment/equipment_desc_ui.h"

#include "app/services/setting_manager.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/wearing.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/battle/equipment/equipment_advice.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(EquipmentDescUI, face, name_icon, effect, compare, desc, In(hero_recommand_gob, hero_item_template),
       close_button);

void EquipmentDescUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&EquipmentDescUI::Close>(this));
}

void EquipmentDescUI::Show(const EquipmentLook& look) {
    Object().SetActive(look.IsKnown());
    face->Show(look);
    name_icon->SetValue(look.full_name.empty() ? look.name : look.full_name);
    name_icon->SetColor(look.Color());
    const std::string what = look.Effect();
    effect->SetValue(what);
    desc->SetValue(look.text == what ? "" : look.text);
    compare->SetValue("");
    ShowHeroes({});
}

// Shows the heroes whom the item suits, in modes where players choose their heroes for it.
void EquipmentDescUI::ShowHeroes(const std::vector<int32_t>& skins) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool is_wanted = me && IsMode(me->game_mode, ModeFamily::gve) &&
                           SettingManager::Instance().Is(Option::is_equip_recommand);
    hero_recommand_gob.SetActive(is_wanted && !skins.empty());
    if (!hero_recommand_gob.Active()) return;
    hero_items_.Show(hero_item_template, skins,
                     [](FetterNameItem& item, int32_t skin) { item.SetData(skin, true); });
}

void EquipmentDescUI::SetData(const Equipment& item, int32_t hero_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!item || !me) return Close();
    const EquipmentLook look = EquipmentLook::Of(*item);
    Show(look);
    ShowHeroes(look.heroes);
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    const EquipmentAdvice advice = !hero ? EquipmentAdvice::Best(*me, *item)
                                   : Wearing::WornBy(*hero, Wearing::SortOf(*item)).IndexOf(item) != -1
                                       ? EquipmentAdvice::Worn(*hero, *item)
                                       : EquipmentAdvice::For(*me, *hero, *item);
    compare->SetValue(advice.Text());
    compare->SetColor(advice.IsGood() ? engine::look::good : engine::look::note);
}

}  // namespace game
