// For --screen: rooms for duels, the search for others, and the season.
#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/pvp.h"
#include "ui/pvp/pvp_match_success_ui.h"
#include "ui/pvp/pvp_number_of_people_choose_ui.h"
#include "ui/pvp/pvp_prepare_2v2_ui.h"
#include "ui/pvp/pvp_prepare_rank_ui.h"
#include "ui/pvp/pvp_random_event_ui.h"

namespace game {

namespace {

constexpr int32_t somebody = 2;

RoomView RoomOf(GameMode mode, bool is_match, bool has_other) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    S2C_PVPRoomInfo room{.room_id = 12, .room_leader_session_id = self, .is_match = is_match};
    room.mode = static_cast<int32_t>(mode);
    room.player_state_list = {{.session_id = self, .name = "晨星", .is_ready = true}};
    room.sites = {self, 0};
    if (has_other) {
        room.player_state_list.push_back({.session_id = somebody, .name = "云归处", .is_ready = true});
        room.sites[1] = somebody;
    }
    return ViewOf(room);
}
void ShowMatch(PvpMatchSuccessUI& screen) {
    const UserCurrentDBVO& me = Store<UserCurrentDBVO>();
    screen.Open({.players = {{.session_id = me.session_id, .name = me.name, .is_blue_team = true},
                             {.session_id = 2, .is_blue_team = true},
                             {.session_id = 3},
                             {.session_id = 4}},
                 .match_end_time = Server::Now() + 15'000},
                false, false);
    screen.playerItems[0]->SetReadyState(true);
}
template <bool is_match>
void ShowRanked(PvpPrepareRankUI_V2& screen) {
    Store<PvpRanks>().SetPvpRankInfo(
        {.normal_rank_info = {.rank_level_info = {.rank_level = 4, .rank_star = 3},
                              .season_win_count = 86,
                              .keep_win_count = 4,
                              .season_top_rank_level_info = {.rank_level = 5, .rank_star = 1},
                              .protect_point = 64}});
    screen.Open(*Rooms::RulesOf(GameMode::pvp_1v1_rank));
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_rank, is_match, false), true);
}
void ShowFriends(PvpPrepare1v1UI& screen) {
    screen.Open(*Rooms::RulesOf(GameMode::pvp_1v1_friend));
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_friend, false, true), false);
}
void ShowRun(PvpPrepare2v2UI& screen) {
    screen.Open(*Rooms::RulesOf(GameMode::pvp_nvn));
    Hear(S2C_MESSAGE_TYPE::PVP_2V2_INFO, {.joined = true,
                                          .win_times = 3,
                                          .lose_times = 1,
                                          .received_award_ids = {1},
                                          .selected_heroes = {600300, 600400, 601900, 602000, 602800}});
}
void ShowSearch(PvpPrepare2v2UI& screen) {
    ShowRun(screen);
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, true, false), false);
}
void ShowTeam(PvpPrepare2v2UI& screen) {
    screen.Open(*Rooms::RulesOf(GameMode::pvp_nvn));
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, true, true), false);
}
void ShowChoice(PvpNumberOfPeopleChooseUI& screen) {
    screen.Open();
}
void ShowEvent(PvpRandomEventUI& screen) {
    screen.Open(4, false);
}
void ShowEventOfBattle(PvpRandomEventUI& screen) {
    screen.Open(4, true);
    screen.SetProgress(0.4f);
}
void ShowSeason(PvpPrepareRankUI_V2& screen) {
    ShowRanked<false>(screen);
    screen.rank_hero_button->clicked.Raise();
}

constexpr TrialRow trials[] = {
    Trial<PvpMatchSuccessUI, ShowMatch>("test/match_found"),
    Trial<PvpPrepareRankUI_V2, ShowRanked<false>>("test/ranked"),
    Trial<PvpPrepareRankUI_V2, ShowRanked<true>>("test/ranked_searching"),
    Trial<PvpPrepareRankUI_V2, ShowSeason>("test/season"),
    Trial<PvpPrepare1v1UI, ShowFriends>("test/friends_duel"),
    Trial<PvpPrepare2v2UI, ShowRun>("test/team_run"),
    Trial<PvpPrepare2v2UI, ShowSearch>("test/team_search"),
    Trial<PvpPrepare2v2UI, ShowTeam>("test/team_duel"),
    Trial<PvpNumberOfPeopleChooseUI, ShowChoice>("test/duels"),
    Trial<PvpRandomEventUI, ShowEvent>("test/duel_event"),
    Trial<PvpRandomEventUI, ShowEventOfBattle>("test/duel_loads"),
};

}  // namespace

namespace features {
extern const Feature pvp_trials{.trials = trials};
}

}  // namespace game
