#include <vector>

#include "app/feature.h"
#include "app/game.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/states/way_back.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"
#include "ui/main/hall_events.h"
#include "ui/profile/choose_hero_show_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/profile/like_rank_ui.h"
#include "ui/profile/message_board_update_ui.h"
#include "ui/profile/set_individual_user_info_ui.h"
#include "ui/profile/visitor_ui.h"

namespace game {

namespace {

// From when the player comes to these pages until he goes back.
struct StayOnPages {
    std::string way_back;  // a state
    int32_t session_id = PlayerCard::nobody;
    int32_t ui_page = -1;
    std::vector<int32_t> open_session_list;  // players whose pages were opened, the latest last
};

// Arguments: the player, -1 for the own page; a page of the last state, which is opened again on the way
// back; and 0 to open the list of visitors.
class GameStateIndividualMainPage final : public ScreenState<IndividualMainPageUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    // When the player comes back from somebody's home or a shop, everything is as he has left it.
    void Init() override {
        if (!WayBack::IsTaken()) Begin();
    }
    void InitWith(const tolvi::StateData& data) override {
        Begin();
        if (data.Count() > 0) stay_.session_id = data.Get<int32_t>(0);
        if (data.Count() > 1) stay_.ui_page = data.Get<int32_t>(1);
        if (data.Count() > 2) open_visitor_ = data.Get<int32_t>(2) == 0;
    }
    void DelayEnter(IndividualMainPageUI& window) override {
        if (stay_.session_id < 1) stay_.session_id = Own();
        OpenMainPage(stay_.open_session_list.empty() ? stay_.session_id : stay_.open_session_list.back(),
                     true);
        Listen(window.btn_close, Bind<&GameStateIndividualMainPage::Close>(this));
        Listen(window.btn_back, Bind<&GameStateIndividualMainPage::Back>(this));
        Listen(EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI,
               Bind<&GameStateIndividualMainPage::OpenMainPage>(this));
        ShowRefusals({S2C_MESSAGE_TYPE::USER_UPDATE_INTRODUCTION_ERROR,
                      S2C_MESSAGE_TYPE::USER_SELECT_IMAGE_ERROR, S2C_MESSAGE_TYPE::MESSAGE_LEAVE_ERROR,
                      S2C_MESSAGE_TYPE::MESSAGE_LIKE_ERROR});
        TellGuides();
    }

  private:
    static int32_t Own() { return Store<UserCurrentDBVO>().session_id; }

    void Begin() {
        const std::string& from = self.CurrentStateName();
        from == "GAME_STATE_MAIN" ? before_.clear() : before_.push_back(std::move(stay_));
        stay_ = {.way_back = from};
    }
    void OpenMainPage(int32_t player, bool is_add) {
        if (is_add) {
            std::erase(stay_.open_session_list, player);
            stay_.open_session_list.push_back(player);
        }
        HallScreens::Held<IndividualMainPageUI>()->Open(player, IndividuaMainPage::Home,
                                                        std::exchange(open_visitor_, false),
                                                        stay_.way_back == "GAME_STATE_HOME");
    }
    void Back() {
        if (self.NextState()) return;  // he has pressed twice
        // A player who isn't in the list was opened from the page of its last one, so that follows.
        const int32_t shown = HallScreens::Held<IndividualMainPageUI>()->session_id;
        std::erase(stay_.open_session_list, shown);
        stay_.open_session_list.empty() ? Leave() : OpenMainPage(stay_.open_session_list.back(), false);
    }
    // From another player's page that was opened on the own one, the way back leads over the own page.
    void Close() {
        if (self.NextState()) return;
        const int32_t shown = HallScreens::Held<IndividualMainPageUI>()->session_id;
        if (stay_.session_id != Own() || shown == Own()) return Leave();
        stay_.open_session_list.clear();
        OpenMainPage(Own(), true);
    }
    // Goes back to the state from which the player has come, and to its page if one was given.
    void Leave() {
        const StayOnPages left = std::exchange(stay_, {});
        if (!before_.empty()) {
            stay_ = std::move(before_.back());
            before_.pop_back();
        }
        if (left.ui_page < 0) return WayBack::To(self, left.way_back);
        self.SetState(left.way_back, {int32_t{left.session_id}, int32_t{left.ui_page}});
    }

    StayOnPages stay_;
    // Who visits a home from a page, and from there looks at another page, comes back over the home to the
    // first one.
    std::vector<StayOnPages> before_;
    bool open_visitor_ = false;
};

void OpenOwn() {
    if (std::string tip; !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::pages_of_players, tip))
        return UIUtils::ShowTip(tip);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_INDIVIDUAL_MAIN_PAGE");
}
// Opens the player's page for a new message. The page doesn't mark new ones, so they count as seen.
void ShowMessages() {
    Store<Friends>().message_leave_ids.Clear();
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_INDIVIDUAL_MAIN_PAGE");
}
// Opens the player's page with the list of visitors.
void ShowVisitors() {
    constexpr int32_t no_page = -1, with_visitors = 0;
    if (Game* game = Game::Instance())
        game->SetState("GAME_STATE_INDIVIDUAL_MAIN_PAGE", {PlayerCard::nobody, no_page, with_visitors});
}

constexpr HallScreenRow screens[] = {
    HallScreen<IndividualMainPageUI>("mainui/social", "individualMainPageUIRoot"),
    HallScreen<GameUserAchieveUI>("mainui/social_trophies", "gameUserAchieveUIRoot"),
    HallScreen<LikeRankUI>("mainui/social_likes", "likeRankUIRoot"),
    HallScreen<VisitorUI>("mainui/social_visitors", "visitorUIRoot"),
    HallScreen<MessageBoardUpdateUI>("mainui/social_message", "messageBoardUpdateUIRoot"),
    HallScreen<SetIndividualUserInfoUI>("mainui/social_user_info", "setIndividualUserInfoUIRoot"),
    HallScreen<ChooseHeroShowUI>("mainui/social_hero", "chooseHeroShowUIRoot"),
};
// Whether a new ornament or the reward of a trophy waits on the player's own page.
bool HasProfileNews() {
    return RedDotManager::Instance().CheckRedDotByType(static_cast<int32_t>(RedDotType::MESSAGE)) ||
           RedDotManager::HasDot<RedDotType::ACHIEVEMENT>();
}
constexpr HallButtonRow hall_buttons[] = {{.name = "player_button",
                                           .place = HallButtonRow::Place::Own,
                                           .state = "GAME_STATE_INDIVIDUAL_MAIN_PAGE",
                                           .press = OpenOwn,
                                           .has_news = HasProfileNews}};
constexpr StateRow states[] = {GameState<GameStateIndividualMainPage>("GAME_STATE_INDIVIDUAL_MAIN_PAGE")};

constexpr EventRow events[] = {When<EVENT_DEFINE::JUMP_TO_VISITOR, ShowVisitors>(),
                               When<EVENT_DEFINE::JUMP_TO_MESSAGE, ShowMessages>()};

}  // namespace

namespace features {
extern const Feature profile{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .events = events};
}

}  // namespace game
