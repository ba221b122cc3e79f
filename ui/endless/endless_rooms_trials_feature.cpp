// For --screen: rooms in which players meet before they go down into the abyss.
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "net/messages/endless.h"
#include "net/messages/rooms.h"
#include "ui/endless/endless_room_list_ui.h"
#include "ui/endless/endless_room_player_ui.h"

namespace game {

namespace {

S2C_EndlessGVERoomInfo SampleRoom(int32_t level) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    S2C_EndlessGVERoomInfo room{
        .room_id = 48213, .level = level, .has_password = true, .room_leader_session_id = self};
    const char* const names[] = {"晨星", "云归处", "北辰有酒"};
    room.sites = {self, 2, 3, 0};
    for (size_t seat = 0; seat < std::size(names); ++seat) {
        S2C_RoomPlayerInfo player{.session_id = room.sites[seat], .name = names[seat], .is_ready = seat != 2};
        player.skill_info.id = 7;
        player.pet.pet_id = 900001;
        player.is_allow_speed_up = true;
        player.ornament_map[3] = {.id = 400301 + static_cast<int32_t>(seat) * 7, .type = 3};
        room.player_state_list.push_back(player);
    }
    room.select_speed_up_arr = {0, 1};
    return room;
}
void Show(EndlessRoomPlayerUI& screen, const S2C_EndlessGVERoomInfo& room) {
    const RoomRules& rules = *Rooms::RulesOf(GameMode::endless);
    static_cast<RoomsData&>(Store<Rooms>()) = {
        .records = {{&S2C_EndlessGVERoomInfo::Type, room}}, .current = &rules, .room = ViewOf(room)};
    screen.Open(rules);
    screen.UpdatePlayerUI(ViewOf(room), false);
}
void ShowPlain(EndlessRoomPlayerUI& screen) {
    Show(screen, SampleRoom(1));
}
void ShowWithKey(EndlessRoomPlayerUI& screen) {
    S2C_EndlessGVERoomInfo room = SampleRoom(3);
    room.index_to_key_info[1] = {.session_id = room.sites[0], .goods_id = 100432, .burden_entry_ids = {2, 4}};
    Show(screen, room);
    screen.endlessRoomUseKeyItem->choose_button->clicked.Raise();
}
void ShowSettings(EndlessRoomPlayerUI& screen) {
    ShowPlain(screen);
    screen.btn_open_room_setting->clicked.Raise();
}
void ShowRooms(EndlessRoomListUI& list) {
    const auto somebody = [](const char* name, bool is_leader) {
        return S2C_LobbyRoomMember{.name = name, .level = 12, .is_leader = is_leader, .is_ready = true};
    };
    list.Open(3, 1);
    list.GetRoomListFinish({.room_list = {{.room_id = 12,
                                           .has_password = true,
                                           .level = 3,
                                           .player_count = 3,
                                           .members = {somebody("云归处", true), somebody("晨星", false),
                                                       somebody("阿檀", false)},
                                           .index_to_key_info = {{1, {.goods_id = 100434}}},
                                           .select_speed_up_arr = {1, 1}},
                                          {.room_id = 48213,
                                           .level = 3,
                                           .player_count = 1,
                                           .members = {somebody("北辰有酒", true)},
                                           .index_to_key_info = {{1, {.goods_id = 100431}}}}}});
}

constexpr TrialRow room_trials[] = {
    Trial<EndlessRoomPlayerUI, ShowPlain>("test/endless_room"),
    Trial<EndlessRoomPlayerUI, ShowWithKey>("test/endless_key_room"),
    Trial<EndlessRoomPlayerUI, ShowSettings>("test/endless_room_settings"),
    Trial<EndlessRoomListUI, ShowRooms>("test/endless_rooms"),
};

}  // namespace

namespace features {
extern const Feature endless_rooms_trials{.trials = room_trials};
}

}  // namespace game
