// For --screen: a raid's room, with players in two of its parts.
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "net/messages/raid_room.h"
#include "ui/raid/raid_room_player_ui.h"

namespace game {

namespace {

void ShowTwoParts(RaidRoomPlayerUI& screen) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    S2C_RaidRoomInfo room{.room_id = 31, .battle_id = 1210, .room_leader_session_id = self};
    room.player_state_list = {{.session_id = self, .name = "晨星", .level = 31, .is_ready = true},
                              {.session_id = 5, .name = "北辰有酒", .level = 29},
                              {.session_id = 6, .name = "云归处", .level = 40, .is_ready = true}};
    room.sites = {self, 0, 5, 0, 0, 6, 0, 0};
    const RoomRules& rules = *Rooms::RulesOf(GameMode::raid);
    static_cast<RoomsData&>(Store<Rooms>()) = {.current = &rules, .room = ViewOf(room)};
    screen.Open(rules);
    screen.UpdatePlayerUI(ViewOf(room), false);
}

constexpr TrialRow room_trials[] = {
    Trial<RaidRoomPlayerUI, ShowTwoParts>("test/raid_room"),
};

}  // namespace

namespace features {
extern const Feature raid_rooms_trials{.trials = room_trials};
}

}  // namespace game
