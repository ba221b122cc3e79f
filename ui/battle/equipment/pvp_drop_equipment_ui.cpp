#include "ui/battle/equipment/pvp_drop_equipment_ui.h"

#include <string>
#include <utility>
#include <vector>

#include "battle/commands/equipment/equipment_drops_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/heroes/card_stack.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(PvpDropEquipmentItem, equipmentUI, face);
FIELDS(PvpDropEquipmentUI, In(bg_gob, count_text, item_list, equipmentDescUI,
                              In(buttons_gob, load_button, choose_button), close_button));
FIELDS(PvpDropItemButton, button, count_text);

namespace {

constexpr int32_t offered = 4;  // at a time

}  // namespace

// ---- one of them

void PvpDropEquipmentItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&PvpDropEquipmentItem::Choose>(this);
}

void PvpDropEquipmentItem::SetData(const Equipment& item) {
    smid_ = item ? item->smid : -1;
    face.SetActive(static_cast<bool>(item));
    if (!item) return;
    face->Show(EquipmentLook::Of(*item));
    face->Mark({.chosen = equipmentUI->IsChosen(smid_)});
}

void PvpDropEquipmentItem::Choose() {
    equipmentUI->ChooseItem(smid_);
}

// ---- all of them

void PvpDropEquipmentUI::OnShow() {
    chosen_ = wanted_ = -1;
    OwnPlayerView::OnShow();
    Listen(load_button, Bind<&PvpDropEquipmentUI::ChooseAndWear>(this));
    Listen(choose_button, Bind<&PvpDropEquipmentUI::Choose>(this));
    Listen(close_button, Bind<&PvpDropEquipmentUI::Close>(this));
}

void PvpDropEquipmentUI::Close() {
    Object().SetActive(false);
}

void PvpDropEquipmentUI::ChooseItem(int32_t smid) {
    chosen_ = smid;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void PvpDropEquipmentUI::Refresh(const PlayerInGameVO& me) {
    constexpr float strip = 110;  // height in the layout, without the edge below
    WearTaken(me);
    const auto keys = me.equipment_key.GetReadOnlyArray();
    if (keys.Count() == 0) return Close();
    if (!keys.IsSame(std::exchange(keys_, keys))) AwaitAnswer(false);
    std::vector<Equipment> offers;
    for (const int32_t smid : keys) {
        const Equipment* offer = me.equipment_dict.TryGetRefValue(smid);
        offers.push_back(offer ? *offer : nullptr);
    }
    FillLater(item_list, [this, offers] { item_list->SetItems(offers); });
    const int32_t left = keys.Count() / offered;
    count_text->SetValue(left > 1 ? engine::Concat("×", left) : "");

    const int32_t place = keys.IndexOf(chosen_);
    const Equipment chosen = place == -1 ? nullptr : offers[static_cast<size_t>(place)];
    buttons_gob.SetActive(static_cast<bool>(chosen));
    equipmentDescUI->SetData(chosen, -1);
    load_button->SetInteractable(chosen && EquipmentAdvice::Best(me, *chosen).IsPossible());
    StackInCard(bg_gob, strip, {equipmentDescUI, buttons_gob});
}

// The battle knows offers by their places, which change with each that is taken. So the next choice waits for
// the answer.
void PvpDropEquipmentUI::Choose() {
    const int32_t place = keys_.IndexOf(chosen_);
    if (place == -1) return;
    if (!SendCommand(command::pvp_choose_drop_equipment, place)) return;
    AwaitAnswer(true);
    CallLater(1, [this] { AwaitAnswer(false); });  // a refusal isn't told
    ChooseItem(-1);
}

void PvpDropEquipmentUI::AwaitAnswer(bool awaits) const {
    for (const Widget<Button>& button : {load_button, choose_button}) button->SetWaiting(awaits);
}

void PvpDropEquipmentUI::ChooseAndWear() {
    wanted_ = chosen_;
    EVENT_DEFINE::LOOT_TO_WEAR.Raise(wanted_);
    Choose();
}

void PvpDropEquipmentUI::WearTaken(const PlayerInGameVO& me) {
    const Equipment taken = me.equipment_backpack.GetReadOnlyArray().Find(
        [&](const Equipment& item) { return item->smid == wanted_; });
    if (!taken) return;
    wanted_ = -1;
    PutOn(taken, EquipmentAdvice::Best(me, *taken)).Do();
}

// ---- the button

void PvpDropItemButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(button, Bind<&PvpDropItemButton::OpenDropEquipment>());
    Listen(EVENT_DEFINE::DROP_EQUIP_TIP(BattleUserDBManager::Instance().current_session_id),
           Bind<&PvpDropItemButton::DropEquipTips>());
    DropEquipTips();  // something may have fallen before
}

void PvpDropItemButton::OnStep() {
    Drops::Instance().SetGoal(Drops::Kind::Offer, engine::Area::Of(Object())->ScreenRect().Center());
}

void PvpDropItemButton::Refresh(const PlayerInGameVO& me) {
    const int32_t offers = me.equipment_key.Count() / offered;
    button.SetActive(offers > 0);
    count_text->SetValue(offers > 0 ? std::to_string(offers) : "");
}

// Doesn't disturb a player who drags something or reads a panel: the button stays for later.
void PvpDropItemButton::DropEquipTips() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    const bool is_busy = DragItem::IsDragging() || (hud && hud->HasLeftPanel());
    if (me && me->equipment_key.Count() > 0 && !is_busy) OpenDropEquipment();
}

void PvpDropItemButton::OpenDropEquipment() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*hud->pvpDropEquipment);
}

}  // namespace game
