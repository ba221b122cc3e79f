#include "ui/battle/equipment/pvp_drop_equipment_ui.h"

#include <string>
#include <vector>

#include "battle/commands/equipment/equipment_drops_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/heroes/card_stack.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(PvpDropEquipmentItem, equipmentUI, face);
FIELDS(PvpDropEquipmentUI, In(bg_gob, count_text, item_list, equipmentDescUI, choose_button, close_button));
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
    OwnPlayerView::OnShow();
    Listen(choose_button, Bind<&PvpDropEquipmentUI::Choose>(this));
    Listen(close_button, Bind<&PvpDropEquipmentUI::Close>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, Bind<&PvpDropEquipmentUI::ClickCloseUI>(this));
}

// The battle knows offers by their places, which change with each that is taken. So the next choice waits for
// the answer.
void PvpDropEquipmentUI::OnStep() {
    OwnPlayerView::OnStep();
    choose_button->SetWaiting(OwnPlayer::Current().IsOnItsWay(command::pvp_choose_drop_equipment));
}

void PvpDropEquipmentUI::ClickCloseUI() {
    Close();
    EVENT_DEFINE::CLOSE_DROP_EQUIP_UI.Raise();
}

void PvpDropEquipmentUI::ChooseItem(int32_t smid) {
    chosen_ = smid;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void PvpDropEquipmentUI::Refresh(const PlayerInGameVO& me) {
    constexpr float strip = 124;  // height in the layout, without the edge below
    const auto keys = me.equipment_key.GetReadOnlyArray();
    const int32_t last = keys_.IndexOf(chosen_);
    keys_ = keys;
    if (keys.Count() == 0) return Close();
    constexpr int32_t empty_place = -1;
    if (chosen_ == empty_place || !keys.Contains(chosen_)) {
        const bool is_filled = last >= 0 && last < keys.Count() && keys[last] != empty_place;
        chosen_ = is_filled ? keys[last] : keys.Find([](int32_t smid) { return smid != empty_place; });
        // The second one of a double tap was for the item before.
        if (choose_button) engine::Pointer::Current().Forget(choose_button->Object());
    }
    std::vector<Equipment> offers;
    for (const int32_t smid : keys) {
        const Equipment* offer = me.equipment_dict.TryGetRefValue(smid);
        offers.push_back(offer ? *offer : nullptr);
    }
    FillLater(item_list, [this, offers] { item_list->SetItems(offers); });
    const int32_t left = keys.Count() / offered;
    count_text->SetValue(left > 1 ? engine::Concat("×", left) : "");

    const int32_t place = keys.IndexOf(chosen_);
    equipmentDescUI->SetData(place == -1 ? nullptr : offers[static_cast<size_t>(place)], -1);
    StackInCard(bg_gob, strip, {equipmentDescUI, choose_button});
}

void PvpDropEquipmentUI::Choose() {
    const int32_t place = keys_.IndexOf(chosen_);
    if (place != -1) SendCommand(command::pvp_choose_drop_equipment, place);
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
    // Where heroes come from the player's own, the button is only there for what has fallen.
    if (!IsMode(me.game_mode, ModeFamily::with_cards)) button.SetActive(offers > 0);
    button->SetStyle(offers > 0 ? Button::Style::Main : Button::Style::Plain);
    count_text->SetValue(offers > 0 ? std::to_string(offers) : "");
}

// Only bonds make room for it: other panels on the left are used.
void PvpDropItemButton::DropEquipTips() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    if (!me || !hud || me->equipment_key.Count() == 0) return;
    if (!hud->HasLeftPanel() || hud->fetter_ui.Active()) OpenDropEquipment();
}

void PvpDropItemButton::OpenDropEquipment() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    BattleHud* hud = BattleHud::Current();
    if (!me || !hud) return;
    if (me->equipment_key.Count() == 0) return UIUtils::ShowTip("EQUIPMENT_OPEN_TIPS");
    hud->pvpDropEquipment.Active() ? hud->CloseLeftPanel() : hud->OpenLeftPanel(*hud->pvpDropEquipment);
}

}  // namespace game
