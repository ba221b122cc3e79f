#include "app/feature.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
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

}  // namespace

namespace features {
extern const Feature ranks{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .events = events};
}

}  // namespace game
