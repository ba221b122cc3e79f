#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "app/game.h"
#include "app/states/screen_state.h"
#include "app/states/way_back.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "ui/base/ui_utils.h"
#include "ui/home/home_events.h"
#include "ui/home/home_main_ui.h"
#include "ui/ranks/rank_ui.h"

namespace game {

namespace {

constexpr std::string_view home_state = "GAME_STATE_HOME", ranks = "GAME_STATE_RANK",
                           preparation = "GAME_STATE_BAN_POOL",
                           page_of_player = "GAME_STATE_INDIVIDUAL_MAIN_PAGE";

// The argument is HomeParams. Without it the state opens the player's own home from the hall, and from
// elsewhere the one that he has left for that screen.
class GameStateHome final : public ScreenState<HomeMainUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void Init() override { home_.reset(); }
    void InitWith(const tolvi::StateData& data) override { home_ = data.Get<HomeParams>(0); }
    void DelayEnter(HomeMainUI& home) override {
        const std::string last = self.LastStateName();
        const bool comes_back = !home_ && last != "GAME_STATE_MAIN" && home.Player() > 0;
        if (!home_)
            home_ =
                HomeParams{.session_id = comes_back ? home.Player() : Store<UserCurrentDBVO>().session_id};
        // Going to somebody's page and back doesn't end a visit, nor does another one that begins and ends
        // there. After one that has ended the way back leads into the hall; so does that of who comes from
        // the preparation, which leads here itself.
        const bool has_ended = std::exchange(has_ended_, false);
        if (comes_back && has_ended && !before_.empty()) {
            home_->session_id = before_.back().player;
            source_ = before_.back().source;
            before_.pop_back();
        } else if (!comes_back || has_ended) {
            if (last != page_of_player) before_.clear();
            if (last == page_of_player && !has_ended) before_.push_back({home.Player(), source_});
            source_ = {.session_id = home_->session_id,
                       .last_name = comes_back || last == preparation ? "GAME_STATE_MAIN" : last,
                       .page = home_->rank_page};
        }
        home.Open(*home_, source_);
        if (last != preparation) home.ShowAnimation();
        TakeTempChats(ChatFromUI::HOME);
        Listen(home.close_button, Bind<&GameStateHome::Close>(this));
        Listen(home.prepare_for_war_button, Bind<&GameStateHome::OpenPrepareForWar>(this));
        Listen(EVENT_DEFINE::HOME_SHOW_VIST_PLAYER, Bind<&GameStateHome::VistOtherPlayer>(this));
        Listen(EVENT_DEFINE::HOME_TO_BACK_OTHER, Bind<&GameStateHome::ToBack>(this));
        LeadToPlayers();
    }

  private:
    void VistOtherPlayer(int32_t player, int32_t jump) {
        HallScreens::LeavePage();  // closes what lies over this home
        HomeMainUI& home = *HallScreens::Held<HomeMainUI>();
        if (player == Store<UserCurrentDBVO>().session_id) {
            home.Open({.session_id = player, .jump_id = jump}, source_);
        } else {
            home.OpenOther({.session_id = player}, source_);
        }
        home.ShowAnimation();
    }
    void OpenPrepareForWar() {
        if (!HallScreens::Held<HomeMainUI>()->IsSelf()) return;
        if (std::string tip; !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::preparing, tip))
            return UIUtils::ShowTip(tip);
        self.SetState(preparation);
    }
    void Close() {
        has_ended_ = true;
        self.SetState("GAME_STATE_MAIN");
    }
    void ToBack() {
        has_ended_ = true;
        if (source_.last_name == ranks)
            return self.SetState(ranks, {int32_t{source_.session_id}, int32_t{source_.page}});
        WayBack::To(self, source_.last_name);
    }

    struct Visit {
        int32_t player;  // whose home he has left
        SourceParams source;
    };

    std::optional<HomeParams> home_;
    SourceParams source_;
    std::vector<Visit> before_;  // those that go on when this one has ended
    bool has_ended_ = true;      // the visit
};

void OnIntoHome(int32_t player, int32_t jump) {
    Game* const game = Game::Instance();
    if (!game || game->IsState(ranks)) return;  // the ranks raise another event, with their page
    if (game->IsState(home_state)) return EVENT_DEFINE::HOME_SHOW_VIST_PLAYER.Raise(player, jump);
    game->SetState(home_state, {HomeParams{.session_id = player, .jump_id = jump}});
}
void GoHomeFromRanks(int32_t player, int32_t page) {
    if (Game* const game = Game::Instance())
        game->SetState(home_state, {HomeParams{.session_id = player, .rank_page = page}});
}

constexpr HallScreenRow screens[] = {HallScreen<HomeMainUI>("mainui/sweet_home", "homeMainUIRoot")};
constexpr StateRow states[] = {GameState<GameStateHome>(home_state)};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::INDIVIDUA_GOTO_HOME, OnIntoHome>(),
    When<EVENT_DEFINE::RANK_TO_HOME, GoHomeFromRanks>(),
};
// The automatic player goes through his own page.
constexpr Way ways[] = {
    {.widget = "player_button", .towards = home_state},
    {.widget = "btn_open_home_ui", .towards = home_state, .in = page_of_player},
};

}  // namespace

namespace features {
extern const Feature home{.screens = screens, .states = states, .ways = ways, .events = events};
}

}  // namespace game
