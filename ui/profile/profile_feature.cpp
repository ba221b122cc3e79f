#include <vector>

#include "app/feature.h"
#include "app/game.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/states/way_back.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/chat_from_ui.h"
#include "ui/main/hall_events.h"
#include "ui/profile/choose_hero_show_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/profile/like_rank_ui.h"
#include "ui/profile/message_board_update_ui.h"
#include "ui/profile/set_individual_user_info_ui.h"
#include "ui/profile/visitor_ui.h"

namespace game {

namespace {

// Entered with whose page it is, -1 for the player's own; the page of the state that he comes from, which
// gets it back; and 0 for the list of visitors.
class GameStateIndividualMainPage final : public ScreenState<IndividualMainPageUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void InitWith(const tolvi::StateData& data) override {
        if (data.Count() > 0) session_id_ = data.Get<int32_t>(0);
        if (data.Count() > 1) ui_page_ = data.Get<int32_t>(1);
        if (data.Count() > 2) open_visitor_ = data.Get<int32_t>(2) == 0;
    }
    void OnScreen(IndividualMainPageUI& window) override {
        if (session_id_ < 1) session_id_ = Own();
        OpenMainPage(session_id_, true);
        Listen(window.btn_close, Bind<&GameStateIndividualMainPage::Close>(this));
        Listen(window.btn_back, Bind<&GameStateIndividualMainPage::Back>(this));
        Listen(EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI,
               Bind<&GameStateIndividualMainPage::OpenMainPage>(this));
        TakeTempChats(ChatFromUI::MAIN);
        TellGuides();
    }
    void Exit() override {
        ScreenState::Exit();
        session_id_ = PlayerCard::nobody;
        open_session_list_.clear();
    }

  private:
    static int32_t Own() { return Store<UserCurrentDBVO>().session_id; }

    void OpenMainPage(int32_t player, bool is_add) {
        if (is_add) {
            std::erase(open_session_list_, player);
            open_session_list_.push_back(player);
        }
        HallScreens::Held<IndividualMainPageUI>()->Open(player);
    }
    void Back() {
        // Somebody who isn't in the list was met on the page of its last one.
        const int32_t shown = HallScreens::Held<IndividualMainPageUI>()->session_id;
        std::erase(open_session_list_, shown);
        open_session_list_.empty() ? Leave() : OpenMainPage(open_session_list_.back(), false);
    }
    // From others whom he has met on his own page he first comes back to that.
    void Close() {
        const int32_t shown = HallScreens::Held<IndividualMainPageUI>()->session_id;
        if (session_id_ != Own() || shown == Own()) return Leave();
        open_session_list_.clear();
        OpenMainPage(Own(), true);
    }
    void Leave() { WayBack::To(self, self.LastStateName()); }

    int32_t session_id_ = PlayerCard::nobody;
    int32_t ui_page_ = -1;
    bool open_visitor_ = false;
    std::vector<int32_t> open_session_list_;  // whose pages were opened, the latest last
};

// Somebody new has looked at his page, and he wants to know who.
void ShowVisitors() {
    constexpr int32_t no_page = -1, with_visitors = 0;
    Game::Instance()->SetState("GAME_STATE_INDIVIDUAL_MAIN_PAGE",
                               {PlayerCard::nobody, no_page, with_visitors});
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
constexpr StateRow states[] = {GameState<GameStateIndividualMainPage>("GAME_STATE_INDIVIDUAL_MAIN_PAGE")};

constexpr EventRow events[] = {When<EVENT_DEFINE::JUMP_TO_VISITOR, ShowVisitors>()};

}  // namespace

namespace features {
extern const Feature profile{.screens = screens, .states = states, .events = events};
}

}  // namespace game
