// For --screen: the pages of players, and what they lead to.
#include "app/feature.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "engine/core/text.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "ui/profile/choose_hero_show_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/profile/like_rank_ui.h"
#include "ui/profile/set_individual_user_info_ui.h"
#include "ui/profile/visitor_ui.h"

namespace game {

namespace {

S2C_BattleStatisticsSummary Battles(int32_t count, int32_t wins, int32_t wave = 0) {
    return {.total_count = count,
            .total_win_count = wins,
            .gold_damage_ratio = engine::BigInt(18'400),
            .fight_power = 52'300,
            .max_wave = wave};
}
// The page of a player whom many know, or a similar one of the own player.
void ShowSample(IndividualMainPageUI& window, int32_t player) {
    window.Open(player);
    window.CallLater(0.2f, [player] {
        S2C_Pannel panel{.simple_pannel = {.session_id = player,
                                           .name = "晨星",
                                           .image = {.image_type = 1, .imageurl = "avatar/fairy"},
                                           .level = 27,
                                           .guild_name = "长夜灯",
                                           .guild_icon = "guild/flag",
                                           .like_count = 3582,
                                           .introduction = "旗在，关就在。",
                                           .address = "杭州",
                                           .show_hero_id = 601700,
                                           .show_skin_id = 601700,
                                           .achievement = 1940},
                         .follow_count = 86,
                         .fans_count = 1204};
        panel.simple_pannel.rank_level_info.rank_level_info = {.rank_level = 5, .rank_star = 3};
        // The ids are a frame, a card, a title and a colour for the name.
        for (const int32_t worn : {400505, 400102, 401102, 400203}) {
            const int32_t kind = worn / 100 % 100;
            panel.simple_pannel.ornament_map[kind] = {.id = worn, .type = kind};
        }
        S2C_UserVisitorsInfo visitors{.day_count = 3, .total_count = 12};
        for (const char* face : {"barbarian", "deer", "djinn", "archer", "goblin"}) {
            const S2C_ImageInfo image{.image_type = 1, .imageurl = engine::Concat("avatar/", face)};
            panel.top_like_users.push_back({.session_id = 90002, .name = "小满", .image = image});
            visitors.visitors.push_back({.session_id = 90003, .image = image, .name = "石头记"});
        }
        Hear(S2C_MESSAGE_TYPE::USER_PANNEL, panel);
        Hear(S2C_MESSAGE_TYPE::USER_VISITORS, visitors);
        Hear(S2C_MESSAGE_TYPE::BATTLE_STATISTICS_SUMMARY, {.gve_summarys = {{3, Battles(862, 638, 30)}},
                                                           .gve_endless_summarys = {{1, Battles(252, 0, 47)}},
                                                           .pvp_summarys = {.summarys = Battles(1204, 734)}});
        S2C_HonorInfos honours;
        for (int32_t trophy = 1; trophy <= 6; ++trophy)
            honours.honors.push_back({.honor_id = trophy, .count = 60, .level = trophy % 3 + 1});
        Hear(S2C_MESSAGE_TYPE::BATTLE_HONOR, honours);
    });
}
void ShowOther(IndividualMainPageUI& window) {
    ShowSample(window, 90001);
}
void ShowOwn(IndividualMainPageUI& window) {
    ShowSample(window, Store<UserCurrentDBVO>().session_id);
}
void ShowLikes(LikeRankUI& screen) {
    screen.Open(90001);
    S2C_LikeRankInfo ranks{.total_page = 1, .total_like_count = 3582};
    for (int32_t i = 0; i < 9; ++i) {
        ranks.rank_list.push_back({.session_id = 90002 + i,
                                   .name = "海边的小满",
                                   .image = {.image_type = 1, .imageurl = "avatar/deer"},
                                   .like_count = 99 - i * 7,
                                   .level = 52 - i,
                                   .guild_name = i % 3 == 0 ? "empty" : "长夜灯",
                                   .guild_icon = "guild/flag"});
    }
    screen.CallLater(0.2f, [ranks] { Hear(S2C_MESSAGE_TYPE::USER_LIKE_RANK, ranks); });
}
void ShowVisitorList(VisitorUI& screen) {
    const int32_t own = Store<UserCurrentDBVO>().session_id;
    Store<Friends>().visitor_session_ids.Add(90002);
    screen.Open(own);
    S2C_UserVisitorsInfo visitors{.day_count = 2, .yestoday_count = 1, .total_count = 12};
    for (int32_t i = 0; i < 5; ++i) {
        visitors.visitors.push_back({.session_id = 90002 + i,
                                     .image = {.image_type = 1, .imageurl = "avatar/archer"},
                                     .name = "北境守夜人",
                                     .visit_time = Server::Now() - i * i * 5'400'000,
                                     .level = 41 - i,
                                     .location = i % 3 == 1 ? "empty" : "灯塔广场",
                                     .guild_name = i % 3 == 1 ? "empty" : "名字也很长的公会",
                                     .guild_icon = "guild/flag"});
    }
    screen.CallLater(0.2f, [visitors] { Hear(S2C_MESSAGE_TYPE::USER_VISITORS, visitors); });
}
void ShowTrophies(GameUserAchieveUI& screen) {
    const int32_t own = Store<UserCurrentDBVO>().session_id;
    screen.Open(own);
    S2C_HonorInfos honours{.honor_exp = 110};
    for (int32_t trophy = 1; trophy <= 4; ++trophy)
        honours.honors.push_back({.honor_id = trophy,
                                  .count = 20,
                                  .level = trophy % 3 + 1,
                                  .receive_record = {1},
                                  .get_honor_time = {{1, Server::Now()}}});
    screen.CallLater(0.2f, [&screen, honours, own] {
        Hear(S2C_MESSAGE_TYPE::BATTLE_HONOR, honours);
        screen.achievePopUI->Open(AchievementsOf(honours, own)[0]);
    });
}
template <class Screen>
void OpenScreen(Screen& screen) {
    screen.Open();
}
void ShowSeasons(GameUserHonorPageUI& page) {
    page.Open(Store<UserCurrentDBVO>().session_id);
    const S2C_PVPSeasonInfos seasons{.season_infos = {{.season_id = 1,
                                                       .rank_level_info = {.rank_level = 4, .rank_star = 2},
                                                       .season_total_count = 30,
                                                       .season_win_count = 17}}};
    page.CallLater(0.2f, [seasons] { Hear(S2C_MESSAGE_TYPE::HISTORY_SEASON_INFOS, seasons); });
}
void ShowLevelRewards(GameUserAchieveRewardUI& screen) {
    screen.Open({1, 2, 3}, 2);
}

constexpr TrialRow trials[] = {
    Trial<GameUserAchieveRewardUI, ShowLevelRewards>("test/trophy_levels"),
    Trial<LikeRankUI, ShowLikes>("test/likes"),
    Trial<VisitorUI, ShowVisitorList>("test/visitors"),
    Trial<GameUserAchieveUI, ShowTrophies>("test/trophies"),
    Trial<GameUserHonorPageUI, ShowSeasons>("test/seasons"),
    Trial<ChooseHeroShowUI, OpenScreen<ChooseHeroShowUI>>("test/hero_on_show"),
    Trial<SetIndividualUserInfoUI, OpenScreen<SetIndividualUserInfoUI>>("test/own_facts"),
    Trial<IndividualMainPageUI, ShowOther>("test/profile"),
    Trial<IndividualMainPageUI, ShowOwn>("test/own_profile"),
};

}  // namespace

namespace features {
extern const Feature profile_trials{.trials = trials};
}

}  // namespace game
