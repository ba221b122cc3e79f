// For --screen: the lobby of sieges, and a room for two.
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "ui/bsyz/bsyz_lobby_ui.h"
#include "ui/bsyz/bsyz_room_player_ui.h"

namespace game {

namespace {

S2C_LobbyRoomMember Somebody(const char* name, bool is_leader) {
    return {.name = name, .level = 12, .is_leader = is_leader, .is_ready = true};
}
void ShowLobby(BSYZCreateRoomUI& lobby) {
    constexpr int32_t level = 2;
    lobby.Open(level);
    lobby.roomListUI->GetRoomListFinish(
        {.room_infos = {{.room_id = 12,
                         .has_password = true,
                         .level = level,
                         .player_count = 2,
                         .members = {Somebody("晨星", false), Somebody("云归处", true)}},
                        {.room_id = 48213,
                         .room_name = "三缺一，来人",
                         .level = level,
                         .player_count = 1,
                         .members = {Somebody("北辰有酒", true)}}},
         .ended = true});
}
void ShowRoom(BSYZRoomPlayerUI& screen) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    S2C_WinOrDieRoomInfo room{.room_id = 31, .level = 1, .room_leader_session_id = self};
    room.players = {{.session_id = self, .name = "晨星", .is_ready = true},
                    {.session_id = 5, .name = "北辰有酒", .is_ready = true}};
    room.sites = {self, 5, 0, 0};
    const RoomRules& rules = *Rooms::RulesOf(GameMode::bsyz);
    static_cast<RoomsData&>(Store<Rooms>()) = {
        .records = {{&S2C_WinOrDieRoomInfo::Type, room}}, .current = &rules, .room = ViewOf(room)};
    screen.Open(rules);
    screen.UpdatePlayerUI(ViewOf(room), false);
}

constexpr TrialRow trials[] = {
    Trial<BSYZCreateRoomUI, ShowLobby>("test/bsyz"),
    Trial<BSYZRoomPlayerUI, ShowRoom>("test/bsyz_room"),
};

}  // namespace

namespace features {
extern const Feature bsyz_trials{.trials = trials};
}

}  // namespace game
