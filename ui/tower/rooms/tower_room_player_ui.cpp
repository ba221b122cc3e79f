#include "ui/tower/rooms/tower_room_player_ui.h"

#include "app/rooms/rooms.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/tower/rooms/tower_rooms.h"

namespace game {

void TowerRoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(level_name, level_desc, war_hero_button, Hidden(warHeroUI)));
}

void TowerRoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    Listen(war_hero_button, [this] { warHeroUI->Open(false); });
    warHeroUI.SetActive(false);
}

void TowerRoomPlayerUI::Refresh(const RoomView& room) {
    const bool is_battle = Rooms::Current() == &tower_battle_room;
    const bool has_climb = TowerDBManager::Instance().team_archive_index != TowerDBManager::alone;
    const RoomRules& rules = is_battle ? tower_battle_room : tower_team_room;
    level_name->SetValue(TextOf(rules.level(room.level).name));
    level_desc->SetValue(TextOf(is_battle ? "TOWER_ROOM_BATTLE" : "TOWER_ROOM_CLIMB"));
    war_hero_button.SetActive(is_battle && has_climb);
}

}  // namespace game
