#include <string>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/room_events.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/states/turning_page.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/error_code_utils.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "engine/core/text.h"
#include "net/messages/guild.h"
#include "net/messages/pvp.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/guild_news.h"
#include "ui/guild/guild_ui.h"

namespace game {

namespace {

class GameStateGuild final : public ScreenState<GuildUI_V3>, public TurningPage {
  public:
    using ScreenState::ScreenState;
    void TurnTo(int32_t page) override {
        HallScreens::Held<GuildUI_V3>()->Open(Store<Guild>().HasGuild(), static_cast<GUILD_PAGE>(page));
    }

  protected:
    // The last argument is a page. A player may come before it, who isn't used.
    void InitWith(const tolvi::StateData& data) override {
        page_ = static_cast<GUILD_PAGE>(data.Get<int32_t>(data.Count() - 1));
    }
    void DelayEnter(GuildUI_V3& window) override {
        TakeTempChats(ChatFromUI::GUILD);
        Store<CampaignProgress>().isGuildToRank = false;
        window.is_init = !ComesBack();
        window.Open(Store<Guild>().HasGuild(), ComesBack() ? window.guild_main_UI3->previous_page : page_);
        window.is_init = true;
        // He was led to a page of it, and should know why he sees others.
        if (!Store<Guild>().HasGuild() && page_ != GUILD_PAGE::NONE) UIUtils::ShowTip("KEY_ERROR_1004");
        Listen(EVENT_DEFINE::GUILD_CLOSE, Bind<&GameStateGuild::Close>(this));
        LeadToPlayers();
        Listen(EVENT_DEFINE::GUILD_TO_GUILDRANK, Bind<&GameStateGuild::OnToGuildRank>(this));
        Listen(EVENT_DEFINE::GUILD_TO_GUILDWAR, Bind<&GameStateGuild::OpenGuildWar>(this));
        Listen(S2C_MESSAGE_TYPE::GUILD_SIGNIN, Bind<&GameStateGuild::RespSignin>(this));
        using namespace S2C_MESSAGE_TYPE;
        for (const Reply<S2C_Lobby_Error> refused :
             {GUILD_GET_GUILD_INFORMATION_ERROR, GUILD_CREATE_GUILD_ERROR, GUILD_APPLY_JOIN_GUILD_ERROR,
              GUILD_CANCEL_JOIN_GUILD_ERROR, GUILD_QUIT_GUILD_ERROR, GUILD_GET_GUILD_APPLY_LIST_ERROR,
              GUILD_KICK_OUT_OF_GUILD_ERROR, GUILD_UPDATE_PROCLAMATION_ERROR,
              GUILD_MANAGE_GUILD_JOIN_APPLY_ERROR, GUILD_CHANGE_MEMBER_LEVEL_ERROR,
              GUILD_UPDATE_DECLARE_ERROR, GUILD_UPDATE_GUILD_NAME_ERROR, GUILD_CONTRIBUTE_ERROR,
              GUILD_SKILL_GET_INFO_ERROR, GUILD_SKILL_LEVEL_UP_ERROR, GUILD_SKILL_REFINE_ERROR,
              GUILD_SIGNIN_ERROR, GUILD_MEMBER_EXPAND_ERROR})
            Listen(refused, Bind<&GameStateGuild::OpenErrorUI>(this));
        TellGuides();
    }
    void Exit() override {
        ScreenState::Exit();
        EVENT_DEFINE::CHAT_UI_CLOSE.Raise();
        page_ = GUILD_PAGE::NONE;
    }

  private:
    void Close() { BackToChoice(); }
    void OnToGuildRank() {
        constexpr int32_t guilds = 5;  // a leaderboard
        Store<CampaignProgress>().isGuildToRank = true;
        self.SetState("GAME_STATE_RANK", {Store<UserCurrentDBVO>().session_id, guilds});
    }
    void OpenGuildWar() {
        constexpr int32_t from_lobby = 0;
        if (!game.scenes.is_switch_scene()) self.SetState("GAME_STATE_GUILD_WAR", {from_lobby});
    }

    void RespSignin(const S2C_GuildDaySign& sign) {
        Store<Guild>().guild_info.signed_ = sign.signed_;
        HallScreens::Held<GuildUI_V3>()->guild_main_UI3->RefreshSignin();
    }
    // Buttons that wait for an answer unlock by themselves.
    void OpenErrorUI(const S2C_Lobby_Error& error) {
        constexpr int32_t left_lately = 1008;  // names the ms that are left
        S2C_Lobby_Error told = error;
        if (int64_t wait = 0; error.error_code == left_lately && !error.args.empty() &&
                              engine::ParseNumber(error.args[0], wait))
            told.args[0] = GameUtils::GetTimeDownWithDay(wait / 1000, GameUtils::Form::Short);
        UIUtils::ShowRefusal(told);
        const Widget<GuildUI_V3> window = HallScreens::Held<GuildUI_V3>();
        if (Store<Guild>().HasGuild()) {
            if (window->guild_main_UI3->guild_info_UI.Active())
                window->guild_main_UI3->guild_info_UI->RefreshSignin();
        } else if (!window->create_guild_UI3.Active()) {
            window->Open(false, GUILD_PAGE::NONE);
        }
        EVENT_DEFINE::MEMBER_MANAGE_RESET.Raise();
    }

    GUILD_PAGE page_ = GUILD_PAGE::NONE;
};

// Somebody has let the player into a guild: he is told so on any screen.
void Welcome() {
    UIUtils::ShowTip(TextOf("GUILD_WELCOME", {PlayerNameText(Store<Guild>().guild_info.guild_name, 0)}));
}
void TellOfExpulsion() {
    UIUtils::ShowTip("GUILD_EXPELLED");
}
constexpr EventRow events[] = {When<EVENT_DEFINE::GUILD_JOINED, Welcome>(),
                               When<EVENT_DEFINE::GUILD_EXPELLED, TellOfExpulsion>(),
                               When<EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER, RedDotManager::LookAgain>()};

// ---- to look at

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

constexpr HallScreenRow screens[] = {
    HallScreen<GuildUI_V3>("mainui/new_ui_trade_unions_V4", "guildUI_V3Root"),
    HallScreen<GuildNewSeasonRankingUI>("mainui/guild_new_season", "guildNewSeasonRankingUIRoot"),
    HallScreen<GuildSetting_V2>("mainui/guild_setting", "guildSettingUIRoot"),
};
constexpr HallButtonRow hall_buttons[] = {{.name = "guild_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 4,
                                           .state = "GAME_STATE_GUILD",
                                           .has_news = GuildNews::HasAny}};
constexpr StateRow states[] = {GameState<GameStateGuild>("GAME_STATE_GUILD")};
constexpr Way ways[] = {{.widget = "guild_button", .towards = "GAME_STATE_GUILD"}};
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
extern const Feature guild{.screens = screens,
                           .hall_buttons = hall_buttons,
                           .states = states,
                           .trials = trials,
                           .ways = ways,
                           .events = events};
}

}  // namespace game
