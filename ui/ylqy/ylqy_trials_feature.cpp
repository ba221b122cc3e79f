// For --screen: a room for small teams, with two players.
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "net/messages/win_or_die.h"
#include "ui/ylqy/ylqy_room_player_ui.h"

namespace game {

namespace {

void ShowTwo(YLQYRoomPlayerUI& screen) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    S2C_YingLingRoomInfo room{.room_id = 31, .difficulty = 2, .room_leader_session_id = self};
    room.players = {{.session_id = self, .name = "晨星", .is_ready = true},
                    {.session_id = 5, .name = "北辰有酒"}};
    room.sites = {self, 0, 5, 0};
    const RoomRules& rules = *Rooms::RulesOf(GameMode::ylqy);
    static_cast<RoomsData&>(Store<Rooms>()) = {
        .records = {{&S2C_YingLingRoomInfo::Type, room}}, .current = &rules, .room = ViewOf(room)};
    screen.Open(rules);
    screen.UpdatePlayerUI(ViewOf(room), false);
}

constexpr TrialRow trials[] = {
    Trial<YLQYRoomPlayerUI, ShowTwo>("test/ylqy_room"),
};

}  // namespace

namespace features {
extern const Feature ylqy_trials{.trials = trials};
}

}  // namespace game
