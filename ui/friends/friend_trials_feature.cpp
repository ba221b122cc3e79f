#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "ui/friends/follow_and_fans_ui.h"
#include "ui/friends/friend_add_ui.h"
#include "ui/friends/location_ui.h"
#include "ui/friends/message_lists.h"

// Lists of players and places for --screen.
namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

void ShowFollowed(FollowAndFansUI& screen) {
    screen.Open(Relation::Follows, Store<UserCurrentDBVO>().session_id);
    Hear(answer::RELATIONSHIP,
         {.relations = {{.session_id = 90002,
                         .name = "陆沉舟",
                         .level = 54,
                         .online = 2,
                         .special_follow = true,
                         .guild_name = "名字也很长的公会"},
                        {.session_id = 90003, .name = "一位名字很长很长的老朋友", .level = 7}},
          .count = 42});
}

void ShowPlaces(LocationUI& screen) {
    screen.Open("钟楼", {});
    Hear(answer::GET_AROUND_ADDRESSES, {.addresses = {{.address = "老码头", .description = "80 米"}}});
}

void ShowRecommended(FriendAddUI& screen) {
    screen.Open();
    screen.GetFriendList(
        {.players = {{.session_id = 90002, .name = "陆沉舟", .level = 54, .type = 3, .arg = 2},
                     {.session_id = 90003, .name = "小满", .level = 12, .type = 4}}});
}

void ShowLikes(MessageLikeUserUI& screen) {
    screen.Open();
    Hear(answer::GET_MESSAGE_LIKE_LIST,
         {.likeList = {{.session_id = 90002, .name = "陆沉舟", .level = 54, .server_id = 1},
                       {.session_id = 90003, .name = "小满", .level = 12}}});
}

void ShowBlocked(MessageBoardBlackUI& screen) {
    screen.Open();
    Hear(answer::MESSAGE_BLACK_LIST, {.infos = {{.session_id = 90002, .name = "陆沉舟", .level = 54}}});
}

constexpr TrialRow window_trials[] = {
    Trial<FollowAndFansUI, ShowFollowed>("test/follow_and_fans"),
    Trial<LocationUI, ShowPlaces>("test/location"),
    Trial<FriendAddUI, ShowRecommended>("test/friend_add"),
    Trial<MessageLikeUserUI, ShowLikes>("test/message_likes"),
    Trial<MessageBoardBlackUI, ShowBlocked>("test/message_black"),
};

}  // namespace

namespace features {
extern const Feature friend_trials{.trials = window_trials};
}

}  // namespace game
