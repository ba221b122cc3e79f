#include "ui/battle/equipment/operation_equip_item.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/notices/told_reach.h"

namespace game {

void OperationEquipItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(usual_gob, alchemy_gob, lock_gob));
    EquipmentCell::ListFields(list);
}

void OperationEquipItem::SetData(const BasicHero& hero, int32_t index, Wearing::Sort sort) {
    sort_ = sort;
    alchemy_gob.SetActive(sort == Wearing::Sort::alchemy);
    const Wearing::Places places = Wearing::PlacesOf(hero, sort);
    const auto worn = Wearing::WornBy(hero, sort);
    // The free places of others are nothing that the player could fill.
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool is_own = me && hero.player_session_id == me->session_id;
    Object().SetActive(index < (is_own ? places.most : worn.Count()));
    lock_gob.SetActive(index >= places.open);
    SetItem(index < worn.Count() ? worn[index] : nullptr, hero.SMID());
    usual_gob.SetActive(sort == Wearing::Sort::usual && CanChange());  // a plus: something can come here
}

// Elsewhere heroes keep what they have been given before.
bool OperationEquipItem::CanBePulled() const {
    const BattleHud* hud = BattleHud::Current();
    return hud && hud->HasEquipment();
}

// Only an own hero, and only where the battle has equipment.
bool OperationEquipItem::CanChange() const {
    if (!CanBePulled()) return false;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(HeroSmid());
    return me && hero && hero->player_session_id == me->session_id;
}

void OperationEquipItem::Tap() {
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    if (!CanChange() || !EquipmentDrop::MayTake(HeroSmid())) {
        hud->battleAllTipsUI->ShowEquipTips(Item(), HeroSmid(), face);
        if (!hud->battleAllTipsUI.Active()) return;  // this touch has closed them
    } else {
        hud->OpenEquipment(sort_, Item(), HeroSmid());
    }
    ShowReach();
}

void OperationEquipItem::ShowReach() const {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(HeroSmid());
    if (hero) ToldReach::ShowOf(*hero, *Item());
}

// ---- in a list

void EquipmentLoadItem::ListFields(engine::FieldList& list) {
    OperationEquipItem::ListFields(list);
    list.Add(NAMED_FIELDS(btn_unload));
}

void EquipmentLoadItem::OnShow() {
    OperationEquipItem::OnShow();
    Listen(btn_unload, Bind<&EquipmentLoadItem::Unload>(this));
}

void EquipmentLoadItem::SetData(const BasicHero& hero, int32_t index, Wearing::Sort sort) {
    OperationEquipItem::SetData(hero, index, sort);
    btn_unload.SetActive(Item() && CanChange());
}

void EquipmentLoadItem::Tap() {
    const BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    hud->battleAllTipsUI->ShowEquipTips(Item(), HeroSmid(), face);
    if (hud->battleAllTipsUI.Active()) ShowReach();
}

void EquipmentLoadItem::Unload() const {
    if (!EquipmentDrop::MayTake(HeroSmid())) return UIUtils::ShowTip("EQUIPMENT_KEPT");
    TakeOff(Item(), HeroSmid()).Do();
}

}  // namespace game
