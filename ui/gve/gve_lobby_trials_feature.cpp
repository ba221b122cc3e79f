// For --screen: the lobby for battles side by side, with ranks and past battles.
#include <utility>

#include "app/feature.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "net/messages/gve.h"
#include "ui/gve/gve_final_damage_award_ui.h"
#include "ui/gve/gve_main_ui.h"
#include "ui/gve/room_replay_ui.h"

namespace game {

namespace {

// A player in the middle of the first chapter.
void ShowLobby(GveMainUI& screen) {
    Store<CampaignProgress>().gveLevelInfo = {.level_infos = {{.level = 5, .received_stages = {5}}},
                                              .unlock_gve_level = {0b100'0001'1111},
                                              .offline_time_sum = 42 * 60'000,
                                              .energy = 86};
    Store<UserCurrentDBVO>().passed_gve_level = {0b1111};
    screen.Open();
}
void ShowHardLevels(GveMainUI& screen) {
    Store<CampaignProgress>().currentSelectLevel() = 11;
    ShowLobby(screen);
}
void ShowFinalDamage(GVEFinalDamageAwardUI& screen) {
    Store<CampaignProgress>().gveLevelInfo.level_infos = {
        {.level = 4, .drawn_damage = engine::BigInt(60'000)}};
    screen.Open(4);
}
void ShowMultiples(RewardSelectTipUI& screen) {
    Store<CampaignProgress>().gveLevelInfo = {
        .offline_time_sum = 42 * 60'000, .energy = 86, .multiple_reward_num = 2};
    screen.Open(4);
}
void ShowRun(GveRankPlayersPop& screen) {
    screen.Open(
        std::vector<S2C_GVERankPlayerRoomInfo>{
            {.session_id = 2, .name = "云归处", .level = 61, .damage = engine::BigInt(820'000)},
            {.session_id = 3, .name = "北辰有酒", .level = 48, .damage = engine::BigInt(96'000)}},
        13);
}
void ShowRanks(GveRankUI& screen) {
    screen.Open(4);
    screen.GetedRankList({.info_list = {{.session_id = 2,
                                         .name = "云归处",
                                         .gve_level = 4,
                                         .wave_index = 13,
                                         .waste_time = 402'000,
                                         .player_arr = {{.session_id = 2, .damage = engine::BigInt(820'000)}},
                                         .result_time = 1'790'000'000'000}}});
}
void ShowReplays(RoomReplayUI& screen) {
    const auto player = [](int32_t id, const char* name, std::vector<D2D_BattleEndUsingHero> heroes) {
        return S2C_GVEBattlePlayerInfo{.session_id = id,
                                       .name = name,
                                       .level = 40 + id,
                                       .guild_name = id % 2 == 0 ? "霜月公会" : "empty",
                                       .heroes = {std::move(heroes)}};
    };
    const S2C_GVEBattlePlayerInfo one = player(2, "云归处", {{600100, 4}, {600300, 2}, {601200, 0}});
    const S2C_GVEBattlePlayerInfo other =
        player(3, "北辰有酒", {{600500, 1}, {600700, 1}, {600900, 3}, {601500, 2}, {602000, 0}, {602500, 4}});
    const S2C_GVEBattleInfo won{.time = 1'790'000'000'000,
                                .battle_count_frame = 12'400,
                                .stage = 13,
                                .is_win = true,
                                .players = {one}};
    S2C_GVEBattleInfo lost = won, four = won;
    lost.is_win = false;
    lost.stage = 7;
    four.players = {one, other, player(4, "阿檀", {{600200, 2}}), player(5, "晨星", {{603000, 3}})};
    screen.Open(4);
    screen.TakeBattles(4, {.record_1p = {won, lost}, .record_4p = {four}});
}

constexpr TrialRow lobby_trials[] = {
    Trial<GveRankUI, ShowRanks>("test/gve_rank"),
    Trial<RoomReplayUI, ShowReplays>("test/room_replay"),
    Trial<GveRankPlayersPop, ShowRun>("test/gve_run"),
    Trial<RewardSelectTipUI, ShowMultiples>("test/reward_multiple"),
    Trial<GveMainUI, ShowLobby>("test/gve"),
    Trial<GveMainUI, ShowHardLevels>("test/gve_hard"),
    Trial<GVEFinalDamageAwardUI, ShowFinalDamage>("test/final_damage_award"),
};

}  // namespace

namespace features {
extern const Feature gve_lobby_trials{.trials = lobby_trials};
}

}  // namespace game
