// For --screen: rooms in which players meet to fight side by side, and their windows.
#include "app/feature.h"
#include "app/rooms/room_invites.h"
#include "app/rooms/rooms.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/user_current_db_vo.h"
#include "net/messages/rooms.h"
#include "ui/gve/filter_room_ui.h"
#include "ui/gve/room_level_ui.h"
#include "ui/gve/room_list_ui.h"
#include "ui/gve/room_player_ui.h"
#include "ui/gve/room_vote_ui.h"

namespace game {

namespace {

void ShowFour(RoomPlayerUI& screen) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    S2C_RoomInfo room{.room_id = 48213, .level = 4, .has_password = true, .room_leader_session_id = 2};
    room.sites = {2, self, 3, 0};
    const char* const names[] = {"云归处", "晨星", "北辰有酒"};
    for (size_t seat = 0; seat < std::size(names); ++seat) {
        S2C_RoomPlayerInfo player{.session_id = room.sites[seat], .name = names[seat]};
        player.guild_name = seat < 2 ? "霜月公会" : "听潮阁";
        player.guild_id = seat < 2 ? 1 : 2;
        player.is_ready = seat != 1;
        player.skill_info.id = seat == 2 ? 3 : 7;
        player.is_allow_speed_up = true;
        player.ornament_map[3] = {.id = 400301 + static_cast<int32_t>(seat) * 5, .type = 3};
        player.ornament_map[OrnamentKind::title] = {.id = 401101, .type = OrnamentKind::title};
        room.player_state_list.push_back(player);
    }
    const RoomRules& rules = *Rooms::RulesOf(GameMode::gve);
    static_cast<RoomsData&>(Store<Rooms>()) = {.current = &rules, .room = ViewOf(room)};
    Store<Friends>().SetFriends(
        {.friend_list = {{.pannel = {.session_id = 2, .name = "云归处", .level = 61}, .state = 1},
                         {.pannel = {.session_id = 4, .name = "阿檀", .level = 52}, .state = 1},
                         {.pannel = {.session_id = 5, .name = "长安故里", .level = 29}, .state = 1},
                         {.pannel = {.session_id = 6, .name = "老山", .level = 45}, .state = 2},
                         {.pannel = {.session_id = 7, .name = "小满", .level = 24}, .state = 1},
                         {.pannel = {.session_id = 8, .name = "墨大夫", .level = 18}, .state = 0}}});
    Store<Invitations>().isJoinAnyRoom = true;
    Store<Invitations>().UpdateInviteGveList(
        {.room_info = {.room_id = 9, .level = 4, .player_state_list = {{.session_id = 9, .name = "飞白"}}},
         .invite_session_id = 9});
    screen.Open(rules);
    screen.roomUI->inviteUI->Open();
    screen.UpdatePlayerUI(ViewOf(room), false);
    RoomInvites::Instance().Invite(5);
    RoomInvites::Instance().Refuse(S2C_RefuseInviteJoinRoom{.refuse_session_id = 7});
}
void ShowRooms(RoomListUI& list) {
    const auto somebody = [](const char* name, bool is_leader) {
        return S2C_LobbyRoomMember{.name = name, .level = 12, .is_leader = is_leader, .is_ready = true};
    };
    list.Object().SetActive(true);
    list.InitData(4, 1, true);
    list.GetRoomListFinish(
        {.room_list = {
             {.room_id = 12,
              .has_password = true,
              .level = 4,
              .player_count = 3,
              .members = {somebody("晨星", false), somebody("云归处", true), somebody("阿檀", false)},
              .select_speed_up_arr = {1, 1}},
             {.room_id = 48213,
              .room_name = "三缺一，来人",
              .level = 4,
              .player_count = 1,
              .members = {somebody("北辰有酒", true)},
              .is_new_room = true},
             {.room_id = 7, .level = 3, .player_count = 1, .members = {somebody("飞白", true)}}}});
}
void ShowLevel(RoomLevelUI& screen) {
    screen.Open({.level_infos = {{.level = 4, .max_stage = 12}}}, 4);
}
void ShowFilter(FilterRoomUI& screen) {
    screen.Open(true);
}
void ShowVote(RoomVoteUI& screen) {
    screen.Open();
    for (size_t seat = 0; seat < screen.votes.size(); ++seat)
        screen.votes[seat]->SetState(static_cast<int>(seat) - 1);
}

constexpr TrialRow trials[] = {
    Trial<RoomPlayerUI, ShowFour>("test/room"),          Trial<RoomVoteUI, ShowVote>("test/room_vote"),
    Trial<RoomListUI, ShowRooms>("test/room_list"),      Trial<RoomLevelUI, ShowLevel>("test/room_level"),
    Trial<FilterRoomUI, ShowFilter>("test/filter_room"),
};

}  // namespace

namespace features {
extern const Feature gve_trials{.trials = trials};
}

}  // namespace game
