#include <optional>

#include "app/feature.h"
#include "app/game.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "config/constants/game_function.h"
#include "ui/base/ui_utils.h"
#include "ui/friends/friend_ui.h"
#include "ui/friends/location_ui.h"
#include "ui/main/hall_events.h"

namespace game {

namespace {

class GameStateFriend final : public ScreenState<FriendUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void InitWith(const tolvi::StateData& data) override {
        if (data.Count() > 0) page_ = data.Get<int32_t>(0);
        if (data.Count() > 1) child_page_ = data.Get<int32_t>(1);
    }
    void DelayEnter(FriendUI& window) override {
        window.is_init = !ComesBack();
        window.Open(page_.value_or(FriendUI::friends), child_page_);
        window.is_init = true;
        Listen(window.close_button, Bind<&GameStateFriend::Close>(this));
        LeadToPlayers();
        TellGuides();
    }
    void Exit() override {
        ScreenState::Exit();
        page_.reset();
    }

  private:
    void Close() { BackToChoice(); }

    std::optional<int32_t> page_;
    int32_t child_page_ = 0;
};

void OpenFans() {
    if (std::string tip; !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::friends, tip))
        return UIUtils::ShowTip(tip);
    Game::Instance()->SetState("GAME_STATE_FRIEND",
                               {int32_t{FriendUI::relations}, static_cast<int32_t>(Relation::Fans)});
}

constexpr HallScreenRow screens[] = {
    HallScreen<FriendUI>("mainui/main_friend_sanguo", "friendUIRoot"),
    HallScreen<FollowAndFansUI>("mainui/follow_and_fans", "followAndFansUIRoot"),
    HallScreen<LocationUI>("mainui/location", "locationUIRoot"),
};
constexpr HallButtonRow hall_buttons[] = {{.name = "friend_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 5,
                                           .state = "GAME_STATE_FRIEND",
                                           .has_news = RedDotManager::HasDot<RedDotType::FRIEND_REQUEST>}};
constexpr StateRow states[] = {GameState<GameStateFriend>("GAME_STATE_FRIEND")};
constexpr EventRow events[] = {When<EVENT_DEFINE::JUMP_TO_FANS, OpenFans>()};

}  // namespace

namespace features {
extern const Feature friends{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .events = events};
}

}  // namespace game
