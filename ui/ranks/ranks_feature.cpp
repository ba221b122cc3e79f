#include <string>
#include <vector>

#include "app/feature.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/profile.h"
#include "net/messages/pvp.h"
#include "ui/ranks/rank_ui.h"
#include "ui/ranks/season_reward_preview_ui.h"

namespace game {

namespace {

class GameStateRank final : public ScreenState<RankUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    // Arguments: the player to choose, and the page. Without them, as on the way back from somebody's page,
    // everything is as before.
    void InitWith(const tolvi::StateData& data) override {
        if (data.Count() > 0) player_ = data.Get<int32_t>(0);
        if (data.Count() > 1) page_ = data.Get<int32_t>(1);
    }
    void DelayEnter(RankUI& ranks) override {
        // He has left the way that began in his guild.
        if (self.LastStateName() == "GAME_STATE_MAIN") Store<CampaignProgress>().isGuildToRank = false;
        const bool is_from_home = self.LastStateName() == "GAME_STATE_HOME";  // with whom he has visited
        if (!ComesBack() && !is_from_home) ranks.is_init = true;
        ranks.Open(page_, player_);
        ranks.is_init = true;
        Listen(ranks.btn_close, Bind<&GameStateRank::Close>(this));
        Listen(EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI,
               engine::Callback<void(int32_t, bool)>([](int32_t, bool) { KeepAll(); }));
        Listen(EVENT_DEFINE::RANK_TO_HOME,
               engine::Callback<void(int32_t, int32_t)>([](int32_t, int32_t) { KeepAll(); }));
        LeadToPlayers();
        TellGuides();
    }
    void Exit() override {
        ScreenState::Exit();
        page_ = RankUI::nothing;
        player_ = PlayerCard::nobody;
    }

  private:
    static void KeepAll() { HallScreens::Held<RankUI>()->is_init = false; }
    void Close() {
        constexpr int32_t nobody = -1, ranks_of_guild = 4;
        constexpr std::string_view guild = "GAME_STATE_GUILD";
        if (Store<CampaignProgress>().isGuildToRank && HasState(guild))
            return self.SetState(guild, {nobody, ranks_of_guild});
        BackToChoice();
    }

    int32_t page_ = RankUI::nothing, player_ = PlayerCard::nobody;
};

constexpr HallScreenRow screens[] = {
    HallScreen<RankUI>("mainui/rank_new", "rankUIRoot"),
    HallScreen<RankPrizesUI>("mainui/rank_prizes", "rankPrizesUIRoot"),
};
constexpr HallButtonRow hall_buttons[] = {
    {.name = "rank_button", .place = HallButtonRow::Place::Menu, .order = 7, .state = "GAME_STATE_RANK"}};
constexpr StateRow states[] = {GameState<GameStateRank>("GAME_STATE_RANK")};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::OPEN_SEASON_REWARD_PREVIEW_UI, SeasonRewardPreviewUI::Open>()};

// ---- to look at

// For --screen: the board as a player far down sees it.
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
constexpr TrialRow trials[] = {Trial<RankUI, ShowDuellists>("test/ranks")};

}  // namespace

namespace features {
extern const Feature ranks{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .trials = trials, .events = events};
}

}  // namespace game
