// For --screen: the boss of the week: his lobby, a room, a match and the ranks.
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "net/messages/mgve.h"
#include "ui/mgve/mgve_lobby_ui.h"
#include "ui/mgve/mgve_match_success_ui.h"
#include "ui/mgve/mgve_rank_ui.h"
#include "ui/mgve/mgve_room_ui.h"

namespace game {

namespace {

constexpr int32_t some_boss = 2;

void ShowLobby(MGVECreateRoomUI& lobby) {
    lobby.Open();
    lobby.UpdateMGveInfo({.info = {.max_wave = 8, .current_boss = some_boss}});
    const auto somebody = [](const char* name, bool is_leader) {
        return S2C_LobbyRoomMember{.name = name, .level = 12, .is_leader = is_leader, .is_ready = true};
    };
    lobby.roomListUI->GetRoomListFinish(
        {.room_list = {{.room_id = 12,
                        .has_password = true,
                        .level = some_boss,
                        .player_count = 2,
                        .members = {somebody("晨星", false), somebody("云归处", true)}},
                       {.room_id = 48213,
                        .room_name = "三缺一，来人",
                        .level = some_boss,
                        .player_count = 1,
                        .members = {somebody("北辰有酒", true)}}}});
}
void ShowBoss(MGVECreateRoomUI& lobby) {
    ShowLobby(lobby);
    lobby.SetPage(MGVECreateRoomUI::boss_detail);
    lobby.bossDetailUI->btn_skill[1]->clicked.Raise();
}
void ShowRoom(MGveRoomPlayerUI& screen) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    const S2C_MGVERoomInfo room{.room_id = 48213,
                                .level = some_boss,
                                .room_leader_session_id = self,
                                .player_state_list = {{.session_id = self, .name = "晨星", .is_ready = true},
                                                      {.session_id = 2, .name = "云归处", .is_ready = true}},
                                .sites = {self, 2, 0, 0}};
    const RoomRules& rules = *Rooms::RulesOf(GameMode::mgve);
    static_cast<RoomsData&>(Store<Rooms>()) = {.current = &rules, .room = ViewOf(room)};
    screen.Open(rules);
    screen.UpdatePlayerUI(ViewOf(room), false);
}
void ShowMatch(MGVEMatchSuccessUI& screen) {
    screen.Open({.players = {{.session_id = 1, .name = "晨星"}, {.session_id = 2, .name = "云归处"}},
                 .match_end_time = Server::Now() + 15'000});
}

void ShowRanks(MGVERankUI& screen) {
    screen.Object().SetActive(true);
    screen.Init(
        {.info = {.max_wave = 8, .received_wave_rewards = {3}},
         .rank_list = {
             .rank_list = {{.session_id = 90001,
                            .name = "孤城不夜",
                            .wave_index = 13,
                            .use_time = 512,
                            .damage = engine::BigInt(1'240'000),
                            .level = 58},
                           {.session_id = 90002, .name = "一壶浊酒", .wave_index = 11, .use_time = 498},
                           {.session_id = 90003, .name = "小满未满", .wave_index = 9, .use_time = 431}},
             .self_info = {.wave_index = 8, .use_time = 377},
             .self_ranking = 41'208}});
}

constexpr TrialRow trials[] = {
    Trial<MGVECreateRoomUI, ShowLobby>("test/mgve"),
    Trial<MGVECreateRoomUI, ShowBoss>("test/mgve_boss"),
    Trial<MGveRoomPlayerUI, ShowRoom>("test/mgve_room"),
    Trial<MGVEMatchSuccessUI, ShowMatch>("test/mgve_match"),
    Trial<MGVERankUI, ShowRanks>("test/mgve_ranks"),
};

}  // namespace

namespace features {
extern const Feature mgve_trials{.trials = trials};
}

}  // namespace game
