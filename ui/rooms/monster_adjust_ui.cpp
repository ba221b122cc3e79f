#include "ui/rooms/monster_adjust_ui.h"

#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(MonsterAdjustUI, enemy_interval_toggle, enemy_speed_toggle, confirm_button, close_button);

void MonsterAdjustUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&MonsterAdjustUI::Close>(this));
    Listen(confirm_button, [this] {
        rules_->speed_up(room_id_, enemy_interval_toggle->On(), enemy_speed_toggle->On());
        Close();
    });
}

void MonsterAdjustUI::Open(const RoomRules& rules, const RoomView& room) {
    rules_ = &rules;
    room_id_ = room.room_id;
    Object().SetActive(true);
    enemy_interval_toggle->SetOnSilently(room.has_short_interval);
    enemy_speed_toggle->SetOnSilently(room.has_fast_enemies);
}

}  // namespace game
