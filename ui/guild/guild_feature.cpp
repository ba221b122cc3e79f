#include "app/feature.h"
#include "app/game.h"
#include "app/rooms/room_events.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/states/turning_page.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "net/messages/guild.h"
#include "ui/base/player_name.h"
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

}  // namespace

namespace features {
extern const Feature guild{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .ways = ways, .events = events};
}

}  // namespace game
