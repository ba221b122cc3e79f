#include "app/services/player_actions.h"

#include <functional>
#include <gmock/gmock.h>

#include "app/feature.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "engine/core/text.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "net/messages/refusal_of.h"
#include "tests/ui/let_server_answer.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/friends/friend_ui.h"
#include "ui/main/hall_events.h"
#include "ui/players/like_cost_confirm_ui.h"
#include "ui/players/user_info_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
namespace ask = C2S_MESSAGE_TYPE;

constexpr int32_t other = 90001, third = 90002;

class PlayerActionsTest : public ScreenTest {
  protected:
    PlayerActionsTest() {
        for (const Feature* feature : Features())
            RegisterHandlers(UDPNetManager::Instance(), feature->handlers, owner_);
        LoadScene("main");
        MainSceneCanvasUI::Instance()->mainUI->Open();
        MainSceneCanvasUI::Instance()->mainUI->Close();  // he is on another page
        PlayerActions::Instance().GiveUp();
    }

    static void Answer(int32_t type, const Payload& data = C2S_EmptyVO()) {
        S2C_MessageVO message;
        message.type = type;
        message.data = data;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }
    static void Refuse(int32_t request) { Answer(RefusalOf(request), S2C_Lobby_Error{.error_code = 2071}); }
    // Until nobody waits for an answer any more.
    void Pass() {
        LetServerAnswer();
        runtime.Frame();
    }
    // What he reads, and closes.
    std::string Told() {
        const Widget<ErrorUI> dialog = MainSceneCanvasUI::Instance()->error_ui;
        if (!dialog.Active()) return "";
        dialog.SetActive(false);
        return dialog->desc_text->Value();
    }

    static S2C_SimplePannel Page(int32_t player) {
        return {.session_id = player, .name = "霜语", .level = 58, .like_count = 12, .age = -1};
    }
    // Everywhere that has a player's page.
    using Place = std::function<PlayerInfo&(bool is_friend)>;
    PlayerInfo& InFrontOfAll(bool is_friend) {
        SetFriends(is_friend);
        EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(other);
        EXPECT_TRUE(Wait([] { return HallScreens::Held<UserInfoUI>().Active(); }));
        HallScreens::Held<UserInfoUI>()->Show(Page(other));
        return *HallScreens::Held<UserInfoUI>();
    }
    PlayerInfo& BesideFriends(bool is_friend) {
        SetFriends(is_friend);
        HallScreens::Open<FriendUI>([](FriendUI& window) { window.Open(FriendUI::friends, 0); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<FriendUI>().Active(); }));
        FriendUI& window = *HallScreens::Held<FriendUI>();
        EVENT_DEFINE::SHOW_MEMBER_INFO_FRIEND.Raise(other);
        window.friendInfoUI->Show(Page(other));
        return *window.friendInfoUI;
    }

    const std::vector<std::pair<const char*, Place>> places = {
        {"in front of all", [this](bool is_friend) -> PlayerInfo& { return InFrontOfAll(is_friend); }},
        {"beside friends", [this](bool is_friend) -> PlayerInfo& { return BesideFriends(is_friend); }},
    };

  private:
    static void SetFriends(bool is_friend) {
        S2C_FriendList list{.friend_list = {{.pannel = Page(third)}}};
        if (is_friend) list.friend_list.push_back({.pannel = Page(other)});
        Store<Friends>().SetFriends(list);
        Store<Friends>().SetFriendBlackList({});
        Store<UserCurrentDBVO>().liked_session_ids.clear();
    }

    struct Owner : engine::Referable {
    } owner_;
};

// Each action from each place that has it: asked once, told why not, and good for another try.
TEST_F(PlayerActionsTest, AreAskedForFromEverywhere) {
    enum class Fate { Answered, Refused, Unanswered };
    struct Action {
        const char* name;
        Widget<Button> PlayerInfo::*button;
        int32_t request;
        bool is_for_friends;
        Payload answer = C2S_EmptyVO();
        std::function<std::string(PlayerInfo& info)> seen = {};  // that the answer changes
    };
    const Action actions[] = {
        {"follow", &PlayerInfo::follow_toggle, ask::FOLLOW.id, true, C2S_EmptyVO(),
         [](PlayerInfo& info) { return info.follow_toggle->Label(); }},
        {"like", &PlayerInfo::btn_like, ask::USER_LIKE.id, true, S2C_NumHolder{.num = 13},
         [](PlayerInfo& info) { return info.like_text->Value(); }},
        {"befriend", &PlayerInfo::btn_add_friend, ask::ADD_FRIEND.id, false},
        {"unfriend", &PlayerInfo::btn_remove_friend, ask::DELETE_FRIEND.id, true},
        {"block", &PlayerInfo::btn_add_blacklist, ask::BAN_USER_FRIEND.id, true, S2C_FriendList()},
    };
    for (const auto& [place, open] : places) {
        for (const Action& action : actions) {
            for (const Fate fate : {Fate::Answered, Fate::Refused, Fate::Unanswered}) {
                SCOPED_TRACE(engine::Concat(action.name, ' ', place, ", fate ", static_cast<int>(fate)));
                PlayerInfo& info = open(action.is_for_friends);
                if (!(info.*action.button)) continue;  // it isn't offered here
                if (auto* beside = dynamic_cast<FriendInfoUI*>(&info)) {
                    const engine::SceneObject& button = (info.*action.button)->Object();
                    beside->button_list_gob.SetActive(button.IsBelow(*beside->button_list_gob));
                }
                const std::string before = action.seen ? action.seen(info) : "";
                sent.clear();
                WaitForNextTap();
                Press(info.*action.button);
                EXPECT_THAT(sent, ElementsAre(action.request));
                const bool can_be_refused = action.request != ask::DELETE_FRIEND.id;
                if (fate == Fate::Answered) Answer(action.request, action.answer);
                if (fate == Fate::Refused && can_be_refused) Refuse(action.request);
                if (fate == Fate::Unanswered) Pass();
                EXPECT_EQ(Told(), fate == Fate::Refused && can_be_refused ? "没有这位玩家。" : "");
                if (action.seen) {
                    EXPECT_EQ(action.seen(info) != before, fate == Fate::Answered);
                }
            }
        }
    }
}

// Nobody would answer. The player only reads that they have heard him.
TEST_F(PlayerActionsTest, RobotsOfBattlesAreOnlyAskedInAppearance) {
    sent.clear();
    for (const int32_t robot : {-1, first_companion + 2})
        EXPECT_TRUE(PlayerActions::Instance().Befriend({.session_id = robot}));
    EXPECT_THAT(sent, testing::IsEmpty());
}

TEST_F(PlayerActionsTest, WhoHasAsManyFriendsAsHeMayHaveCanAnswerLater) {
    Friends& people = Store<Friends>();
    S2C_FriendList many;
    for (int32_t id = 1; id <= 100; ++id) many.friend_list.push_back({.pannel = {.session_id = id}});
    people.SetFriends(many);
    people.friendApplyList = {{.session_id = other}};
    PlayerActions::Instance().Answer(other, true);
    EXPECT_EQ(people.friendApplyList.size(), 1u);
    PlayerActions::Instance().Answer(other, false);
    EXPECT_TRUE(people.friendApplyList.empty());
}

// Answers don't say whom they are about.
TEST_F(PlayerActionsTest, AnswersBelongToTheOldestRequest) {
    PlayerActions& actions = PlayerActions::Instance();
    std::vector<std::pair<int32_t, bool>> followed;
    std::vector<std::pair<int32_t, int32_t>> liked;
    const Callback<void(int32_t, bool)> take_follow = [&](int32_t player, bool on) {
        followed.emplace_back(player, on);
    };
    const Callback<void(int32_t, int32_t)> take_like = [&](int32_t player, int32_t count) {
        liked.emplace_back(player, count);
    };
    actions.followed.Add(take_follow);
    actions.liked.Add(take_like);
    for (const int32_t player : {other, third}) actions.Follow(player, true);
    actions.Follow(other, false);
    Refuse(ask::FOLLOW.id);
    Answer(ask::FOLLOW.id);
    Answer(ask::UNFOLLOW.id);
    Answer(ask::UNFOLLOW.id);  // nobody has asked
    EXPECT_THAT(followed, ElementsAre(std::pair(third, true), std::pair(other, false)));

    // What was on its way when the connection broke gets no answer.
    followed.clear();
    actions.Follow(other, true);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    actions.Follow(third, true);
    Answer(ask::FOLLOW.id);
    EXPECT_THAT(followed, ElementsAre(std::pair(other, false), std::pair(third, true)));

    for (const int32_t player : {other, third, other}) actions.Like(player);
    for (const int32_t count : {5, 6, 7}) Answer(ask::USER_LIKE.id, S2C_NumHolder{.num = count});
    EXPECT_THAT(liked, ElementsAre(std::pair(other, 5), std::pair(third, 6))) << "he was asked once";
    actions.followed.Remove(take_follow);
    actions.liked.Remove(take_like);
}

TEST_F(PlayerActionsTest, AnotherLikeIsPaidForWhenHeWantsIt) {
    Store<UserCurrentDBVO>().liked_session_ids = {other};
    const auto question = [] { return HallScreens::Held<LikeCostConfirmUI>(); };
    sent.clear();
    PlayerActions::Instance().Like(other);
    ASSERT_TRUE(Wait([&] { return question().Active(); }));
    EXPECT_EQ(question()->cost_item->count_text->Value(), "500");
    Press(question()->cancle_button);
    EXPECT_THAT(sent, ElementsAre());
    PlayerActions::Instance().Like(other);
    WaitForNextTap();
    Store<UserCurrentDBVO>().resources[0] = 499;
    Press(question()->ok_button);
    EXPECT_TRUE(question().Active()) << "he can't pay";
    Store<UserCurrentDBVO>().resources[0] = 500;
    Press(question()->ok_button);
    EXPECT_FALSE(question().Active());
    EXPECT_THAT(sent, ElementsAre(ask::USER_LIKE.id));
}

}  // namespace
}  // namespace game
