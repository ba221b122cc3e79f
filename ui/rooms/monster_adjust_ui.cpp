#include "ui/rooms/monster_adjust_ui.h"

#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "engine/templates/fields.h"
#include "net/udp_net_manager.h"

namespace game {

FIELDS(MonsterAdjustUI, enemy_interval_toggle, enemy_speed_toggle, confirm_button, close_button);

void MonsterAdjustUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&MonsterAdjustUI::Close>(this));
    Listen(confirm_button, [this] {
        sent_ = {enemy_interval_toggle->On(), enemy_speed_toggle->On()};
        sent_since_ = UDPNetManager::Instance().Moment();
        rules_->speed_up(room_id_, sent_.has_short_interval, sent_.has_fast_enemies);
        Close();
    });
}

// What the player has chosen last counts, also while the room doesn't know it yet.
void MonsterAdjustUI::Open(const RoomRules& rules, const RoomView& room) {
    const bool is_on_its_way =
        sent_since_ && room_id_ == room.room_id && !UDPNetManager::Instance().HasHadTime(*sent_since_);
    const Choice shown = is_on_its_way ? sent_ : Choice{room.has_short_interval, room.has_fast_enemies};
    rules_ = &rules;
    room_id_ = room.room_id;
    Object().SetActive(true);
    enemy_interval_toggle->SetOnSilently(shown.has_short_interval);
    enemy_speed_toggle->SetOnSilently(shown.has_fast_enemies);
}

}  // namespace game
