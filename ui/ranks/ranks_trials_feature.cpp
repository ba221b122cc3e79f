// For --screen: the ranks as a player far down sees them.
#include "app/feature.h"
#include "app/trials/hear.h"
#include "net/messages/profile.h"
#include "net/messages/pvp.h"
#include "ui/ranks/rank_ui.h"

namespace game {

namespace {

void ShowDuellists(RankUI& screen) {
    screen.Open(static_cast<int32_t>(Enum_RankType::Pvp), PlayerCard::nobody);
    S2C_PVPRankListInfo ranks{.self_info = {.session_id = OwnCard().session_id,
                                            .name = "晨星",
                                            .rank_level_info = {.rank_level = 1, .rank_star = 2},
                                            .level = 12,
                                            .guild_name = "长夜灯"},
                              .self_ranking = 41'208};
    for (const char* name : {"孤城不夜", "一壶浊酒", "小满未满", "一位名字很长很长很长的老玩家", "铁匠老周",
                             "听风的猫", "北境守夜人", "糖炒栗子"}) {
        const auto place = static_cast<int32_t>(ranks.info_list.size());
        ranks.info_list.push_back({.session_id = 90001 + place,
                                   .name = name,
                                   .rank_level_info = {.rank_level = 7 - place / 2, .rank_star = 3},
                                   .level = 58 - place,
                                   .guild_name = place % 3 == 0 ? "长夜灯" : "empty"});
        if (place == 1) ranks.info_list.back().ornament_map[14] = {.id = 401401, .type = 14};
    }
    Hear(S2C_MESSAGE_TYPE::PVP_GET_RANK_LIST, ranks);
    Hear(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, {.session_id = 90001,
                                                .name = "孤城不夜",
                                                .level = 58,
                                                .guild_name = "长夜灯",
                                                .like_count = 2327,
                                                .introduction = "城门的灯，我来点。",
                                                .ornament_map = {{15, {.id = 401501, .type = 15}}},
                                                .show_skin_id = 601100,
                                                .achievement = 1856});
}

constexpr TrialRow trials[] = {
    Trial<RankUI, ShowDuellists>("test/ranks"),
};

}  // namespace

namespace features {
extern const Feature ranks_trials{.trials = trials};
}

}  // namespace game
