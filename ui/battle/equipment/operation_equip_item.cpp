#include "ui/battle/equipment/operation_equip_item.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/wearing.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

void OperationEquipItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(empty_button, lock_gob));
    EquipmentCell::ListFields(list);
}

void OperationEquipItem::OnShow() {
    EquipmentCell::OnShow();
    Listen(empty_button, Bind<&OperationEquipItem::OpenBackpack>(this));
}

void OperationEquipItem::SetData(const BasicHero& hero, int32_t index) {
    const Wearing::Places places = Wearing::PlacesOf(hero);
    Object().SetActive(index < places.most);
    lock_gob.SetActive(index >= places.open);
    SetItem(hero.GetEquipmentBackpackByIndex(index), hero.SMID());
    empty_button.SetActive(IsOwn());
}

bool OperationEquipItem::IsOwn() const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(HeroSmid());
    return me && hero && hero->player_session_id == me->session_id;
}

void OperationEquipItem::Tap() {
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    if (IsOwn()) return hud->equipment_big_bp_ui->ShowWorn(Item(), HeroSmid());
    hud->battleAllTipsUI->ShowEquipTips(Item(), HeroSmid(), face);
}

void OperationEquipItem::OpenBackpack() {
    if (lock_gob.Active()) return UIUtils::ShowTip("GVE_WARNING_14");
    if (BattleHud* hud = BattleHud::Current()) hud->equipment_big_bp_ui->Open();
}

}  // namespace game
