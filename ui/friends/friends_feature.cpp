#include <optional>

#include "app/feature.h"
#include "app/game.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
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

// ---- to look at

S2C_FriendVO Friend(int32_t id, const char* name, int32_t level, const char* face, int32_t rank,
                    const char* guild, int32_t state, int32_t hero) {
    return {.pannel = {.session_id = id,
                       .name = name,
                       .image = {.image_type = 1, .imageurl = face},
                       .level = level,
                       .guild_name = guild,
                       .guild_icon = "guild/flag",
                       .like_count = level * 61,
                       .rank_level_info = {.rank_level_info = {.rank_level = rank}},
                       .introduction = "海边的人，等风来。",
                       .show_skin_id = hero,
                       .achievement = level * 33},
            .state = state};
}
void ShowFriends(FriendUI& window) {
    constexpr const char *lamp = "长夜灯", *none = "empty";
    Friends& store = Store<Friends>();
    store.friendApplyList = {
        {.session_id = 90020, .image = {.image_type = 1, .imageurl = "avatar/fox"}, .name = "墨小七"},
        {.session_id = 90021, .name = "路过的风"},
        {.session_id = 90022, .name = "云朵面包"}};
    store.SetFriends(
        {.friend_list = {
             Friend(90001, "晚舟", 58, "avatar/fairy", 6, lamp, 1, 600100),
             Friend(90002, "陆沉舟", 54, "avatar/barbarian", 7, lamp, 2, 600300),
             Friend(90003, "小满", 12, "avatar/deer", 1, none, 1, 600400),
             Friend(90004, "青衫客", 60, "avatar/centaur", 7, lamp, 2, 600500),
             Friend(90005, "绯儿", 41, "avatar/archer", 4, "山海令", 1, 600600),
             Friend(90006, "石头记", 36, "avatar/goblin", 3, none, 0, 600700),
             Friend(90007, "一位名字很长很长的老朋友", 36, "avatar/dove", 3, "名字也很长的公会", 0, 0),
         }});
    window.Open(FriendUI::friends, 0);
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
}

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
constexpr TrialRow trials[] = {Trial<FriendUI, ShowFriends>("test/friends")};

}  // namespace

namespace features {
extern const Feature friends{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .trials = trials, .events = events};
}

}  // namespace game
