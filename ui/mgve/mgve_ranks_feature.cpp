#include "app/feature.h"
#include "ui/mgve/mgve_rank_ui.h"

namespace game {

namespace {

// ---- to look at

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
constexpr TrialRow rank_trials[] = {Trial<MGVERankUI, ShowRanks>("test/mgve_ranks")};

}  // namespace

namespace features {
extern const Feature mgve_ranks{.trials = rank_trials};
}

}  // namespace game
