// For --screen: the map and the lobby of the abyss, with its ranks.
#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/endless.h"
#include "ui/endless/endless_difficulty_ui.h"
#include "ui/endless/endless_main_ui.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

// A player who has been in the abyss for some weeks.
void ComeFar() {
    Store<CampaignProgress>().SetEndlessInfo({
        .level_infos = {{.level = 1, .received_stages = {5, 10, 20}, .max_stage = 47},
                        {.level = 2, .max_stage = 12},
                        {.level = 3, .max_stage = 21}},
        .unlock_level = {0b111},
        .passed_level = {0b1},
        .level_to_recevied_wave = {{1, 44}, {2, 0}, {3, 12}},
        .level_unlock_info = {{4, {.is_lock = {1}}}},
        .level_to_stage_info = {{1, 47}, {2, 12}, {3, 21}},
    });
}
S2C_GVERankListInfo SampleRanks() {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    const auto run = [](int32_t player, const char* name, int32_t wave) {
        return S2C_GVERankPlayerInfo{.session_id = player,
                                     .name = name,
                                     .image = {.image_type = 1, .imageurl = "empty"},
                                     .gve_level = 1,
                                     .wave_index = wave,
                                     .waste_time = 1'402'000,
                                     .result_time = 1'790'000'000'000};
    };
    return {.info_list = {run(2, "云归处", 68), run(3, "飞白", 52), run(self, "晨星", 47),
                          run(4, "北辰有酒", 36), run(5, "小满", 22)},
            .self_info = run(self, "晨星", 47),
            .self_ranking = 3};
}
void ShowMap(EndlessDifficultyUI& map) {
    ComeFar();
    map.Open();
}
void ShowLobby(EndlessMainUI& lobby) {
    ComeFar();
    lobby.Open(1);
    Hear(answer::ENDLESS_SPAN_RANK_LIST, SampleRanks());
}
void ShowKeyLobby(EndlessMainUI& lobby) {
    ComeFar();
    lobby.use_key_id = 100434;
    lobby.Open(3);
}
void ShowRoomForm(EndlessMainUI& lobby) {
    ShowLobby(lobby);
    lobby.creatRoomUI->Open(1, false, false);
}
void ShowRanks(EndlessRankUI& ranks) {
    ranks.Open(1, runs_alone);
    Hear(answer::ENDLESS_SPAN_RANK_LIST, SampleRanks());
}

constexpr TrialRow lobby_trials[] = {
    Trial<EndlessDifficultyUI, ShowMap>("test/endless_map"),
    Trial<EndlessMainUI, ShowLobby>("test/endless"),
    Trial<EndlessMainUI, ShowKeyLobby>("test/endless_key"),
    Trial<EndlessMainUI, ShowRoomForm>("test/endless_room_form"),
    Trial<EndlessRankUI, ShowRanks>("test/endless_ranks"),
};

}  // namespace

namespace features {
extern const Feature endless_lobby_trials{.trials = lobby_trials};
}

}  // namespace game
