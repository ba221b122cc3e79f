// For --screen: a guild of which the player is the leader, and the guilds that he could join without one.
#include <string>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/trials/hear.h"
#include "net/messages/guild.h"
#include "net/messages/pvp.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/guild_ui.h"

namespace game {

namespace {

S2C_GuildMember Member(int32_t id, const char* name, const char* face, GuildTitle title, int32_t level,
                       int32_t contribution, int32_t hours_away) {
    const auto left = static_cast<int64_t>(hours_away) * 3'600'000;
    return {.session_id = id,
            .title = static_cast<int32_t>(title),
            .image = {.image_type = 1, .imageurl = std::string("avatar/") + face},
            .name = name,
            .online = hours_away == 0 ? 1 + id % 3 / 2 : 0,
            .offline_time = GameUtils::GetServerCurrentMillSecond() - left,
            .level = level,
            .contribution = contribution,
            .week_contribution = contribution / 4};
}
void ShowGuild(GuildUI_V3& window) {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    Store<Guild>().SetGuild(
        {.joined = true,
         .guild_info = {.guild_id = 10237,
                        .guild_name = "长夜灯",
                        .guild_declare = "灯还亮着，就有人等你。",
                        .guild_proclamation = "每晚八点远征，有空就来，没空也别退。新人先找白芷领装备。",
                        .icon = "guild/lantern-flame",
                        .level = 8,
                        .member_size = 38,
                        .join_condition = 2,
                        .total_fight_power = 4'286'300,
                        .leader_id = self,
                        .contribution = 4820}});
    Store<Guild>().guild_info.SetMemberDetail(
        {Member(90001, "青衫客", "centaur", GuildTitle::Elder, 60, 1280, 0),
         Member(90002, "白芷", "archer", GuildTitle::Elder, 57, 1150, 0),
         Member(90003, "晚舟", "fairy", GuildTitle::Elder, 58, 960, 0),
         Member(90004, "陆沉舟", "barbarian", GuildTitle::Member, 54, 920, 0),
         Member(self, "晨星", "fox", GuildTitle::Leader, 27, 640, 0),
         Member(90006, "阿石", "goblin", GuildTitle::Member, 44, 410, 2),
         Member(90007, "一位名字很长很长的老朋友", "deer", GuildTitle::Member, 39, 380, 30)});
    window.Open(true, GUILD_PAGE::MAIN);
}
void ShowInfo(GuildUI_V3& window) {
    ShowGuild(window);
    window.guild_main_UI3->SetPage(GUILD_PAGE::INFO);
}
void ShowShop(GuildUI_V3& window) {
    ShowGuild(window);
    window.guild_main_UI3->SetPage(GUILD_PAGE::SHOP);
    S2C_GuildShopInfo goods;
    for (int32_t id = 1; id <= 10; ++id)
        goods.guild_shop_user_infos.push_back(
            {.level = 1, .id = id, .user_purchase_times = id == 3 ? 3 : 0, .opened = id < 9});
    Hear(S2C_MESSAGE_TYPE::GUILD_SHOP_INFO, goods);
}
std::vector<S2C_GuildSimpleInfo> SomeGuilds() {
    std::vector<S2C_GuildSimpleInfo> guilds;
    for (const auto& [name, icon] : {std::pair("长夜灯", "guild/lantern-flame"),
                                     {"山海令", "guild/mountains"},
                                     {"雾中茶馆", "guild/teapot-leaves"},
                                     {"名字也很长的公会", "guild/lion"},
                                     {"听雨阁", "guild/dragon-head"},
                                     {"踏雪书院", "guild/lotus-flower"},
                                     {"破晓盟", "guild/wolf-head"},
                                     {"桃源山庄", "guild/eagle-emblem"}}) {
        const auto place = static_cast<int32_t>(guilds.size());
        guilds.push_back({.guild_id = 10237 + place,
                          .guild_name = name,
                          .guild_declare = "每晚八点远征，有空就来，没空也别退。",
                          .icon = icon,
                          .level = 10 - place,
                          .leader_name = "孤城不夜",
                          .join_condition = 1 + place % 3,
                          .is_applyed = place == 3,
                          .member_count = 38 - place,
                          .max_member_count = 50,
                          .fight_power = 4'286'300 - 310'000 * place});
    }
    return guilds;
}
void ShowList(GuildUI_V3& window) {
    Store<Guild>().QuitGuild();
    window.Open(false, GUILD_PAGE::NONE);
    Hear(S2C_MESSAGE_TYPE::GUILD_GET_GUILD_LIST, {.guild_infos = SomeGuilds()});
}
void ShowFound(GuildUI_V3& window) {
    ShowList(window);
    window.join_guild_UI3->findResultUI->Open("灯");
    Hear(S2C_MESSAGE_TYPE::GUILD_FIND_GUILD_BY_ID_OR_NAME,
         {.guild_infos = {SomeGuilds()[0], SomeGuilds()[3]}});
}
void ShowForm(GuildUI_V3& window) {
    Store<Guild>().QuitGuild();
    window.Open(false, GUILD_PAGE::NONE);
    window.ChangeJoinGuildUIAndCreatGuildUI(false);
}
void ShowRanks(GuildUI_V3& window) {
    ShowGuild(window);
    window.guild_main_UI3->SetPage(GUILD_PAGE::RANK);
    const std::vector<S2C_GuildSimpleInfo> guilds = SomeGuilds();
    Hear(S2C_MESSAGE_TYPE::RANK_GUILD_PVP, {.guild_infos = guilds, .self_guild = guilds[0], .self_rank = 1});
}
void ShowRewards(GuildUI_V3& window) {
    ShowGuild(window);
    window.guild_main_UI3->guild_reward_ui->Open();
    EVENT_DEFINE::GUILD_REDPACK_REFRESH.Raise();
}

void ShowSetting(GuildSetting_V2& panel) {
    Store<Guild>().SetGuild(
        {.joined = true, .guild_info = {.guild_id = 10237, .guild_name = "长夜灯", .join_condition = 2}});
    panel.Open();
}
template <class Dialog>
void OpenDialog(Dialog& dialog) {
    Store<Guild>().SetGuild(
        {.joined = true,
         .guild_info = {.guild_id = 10237, .icon = "guild/lion", .level = 3, .join_condition = 2}});
    dialog.Open();
}
void ShowSeason(GuildNewSeasonRankingUI& ranking) {
    ranking.Open({.pvp_season_rank = 3, .total_count = 120, .last_season = 12, .guild_name = "长夜灯"});
}

constexpr TrialRow trials[] = {
    Trial<GuildUI_V3, ShowGuild>("test/guild"),
    Trial<GuildUI_V3, ShowInfo>("test/guild_info"),
    Trial<GuildUI_V3, ShowShop>("test/guild_shop"),
    Trial<GuildUI_V3, ShowList>("test/guild_list"),
    Trial<GuildUI_V3, ShowForm>("test/guild_create"),
    Trial<GuildUI_V3, ShowRanks>("test/guild_ranks"),
    Trial<GuildUI_V3, ShowRewards>("test/guild_rewards"),
    Trial<GuildSetting_V2, ShowSetting>("test/guild_setting"),
    Trial<GuildUI_V3, ShowFound>("test/guild_found"),
    Trial<GuildNewSeasonRankingUI, ShowSeason>("test/guild_season"),
    Trial<GuildModifyIconUI, OpenDialog<GuildModifyIconUI>>("test/guild_icons"),
    Trial<GuildJoinConditionUI, OpenDialog<GuildJoinConditionUI>>("test/guild_join_rules"),
    Trial<GuildLevelTipUI, OpenDialog<GuildLevelTipUI>>("test/guild_level"),
};

}  // namespace

namespace features {
extern const Feature guild_trials{.trials = trials};
}

}  // namespace game
