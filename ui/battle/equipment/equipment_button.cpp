#include "ui/battle/equipment/equipment_button.h"

#include <string>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/formation_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/wearing.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(EquipmentButton, bg_gob, open_button, equipment_backpack_count);

void EquipmentButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(open_button, Bind<&EquipmentButton::OpenEquipment>());
    Listen(EVENT_DEFINE::REFRESH_ANIMA_REDDOT(BattleUserDBManager::Instance().current_session_id),
           engine::Callback<void()>([this] { SetAnimaRedDot(true); }));
}

void EquipmentButton::SetAnimaRedDot(bool is_new) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    has_new_anima_ = is_new && me && MagicFormationUI::AreThere(*me);
    ShowNews();
}

void EquipmentButton::ShowNews() {
    if (open_button) RedDotManager::ShowRedDot(open_button->Object(), has_new_anima_ || has_new_items_);
}

void EquipmentButton::OnStep() {
    // Equipment that enemies drop flies to this button.
    const engine::Vec2 place = engine::Area::Of(Object())->ScreenRect().Center();
    for (const auto kind : {Drops::Kind::Equipment, Drops::Kind::Alchemy, Drops::Kind::Anima})
        Drops::Instance().SetGoal(kind, place);
    bg_gob.SetActive(!DragItem::IsDragging());
    const BattleHud* hud = BattleHud::Current();
    if (has_new_anima_ && hud && hud->magicFormationUI.Active()) SetAnimaRedDot(false);
    if (has_new_items_ && hud && hud->HasBackpackOpen()) {
        has_new_items_ = false;
        ShowNews();
    }
}

void EquipmentButton::Refresh(const PlayerInGameVO& me) {
    constexpr int32_t full = 1;
    int32_t count = me.equipment_backpack.Count();
    for (const int32_t id : MagicFormationConfigManager::Instance().GetFormationList()) {
        const MagicFormation* formation = me.magic_formation_backpack.TryGetRefValue(id);
        if (formation && (*formation)->load_state == full) ++count;  // a hero can wear it
    }
    if (me.alchemy) count += me.alchemy->alchemy_equipment_backpack.Count();
    equipment_backpack_count->SetValue(count == 0 ? "" : std::to_string(count));
    // New items are marked until the player looks.
    if (std::exchange(count_, count) < count && bg_gob) {
        constexpr float seconds = 0.12f;
        engine::PlayTween(engine::InTurn({engine::ScaleTo(*bg_gob, {1.12f, 1.12f, 1}, seconds),
                                          engine::ScaleTo(*bg_gob, {1, 1, 1}, seconds)}));
        has_new_items_ = true;
        ShowNews();
    } else if (count == 0 && has_new_items_) {
        has_new_items_ = false;  // a hero wears what was new
        ShowNews();
    }
}

void EquipmentButton::OpenEquipment() {
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    if (hud->HasBackpackOpen()) return hud->GoBack();
    hud->magicFormationUI.Active() ? hud->CloseLeftPanel() : hud->OpenEquipment(Wearing::Sort::usual);
}

}  // namespace game
