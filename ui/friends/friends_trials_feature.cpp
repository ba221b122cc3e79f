// For --screen: friends, and lists of other players and places.
#include "app/feature.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "ui/friends/follow_and_fans_ui.h"
#include "ui/friends/friend_add_ui.h"
#include "ui/friends/friend_ui.h"
#include "ui/friends/location_ui.h"
#include "ui/friends/message_lists.h"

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

constexpr TrialRow trials[] = {
    Trial<FollowAndFansUI, ShowFollowed>("test/follow_and_fans"),
    Trial<LocationUI, ShowPlaces>("test/location"),
    Trial<FriendAddUI, ShowRecommended>("test/friend_add"),
    Trial<MessageLikeUserUI, ShowLikes>("test/message_likes"),
    Trial<MessageBoardBlackUI, ShowBlocked>("test/message_black"),
    Trial<FriendUI, ShowFriends>("test/friends"),
};

}  // namespace

namespace features {
extern const Feature friends_trials{.trials = trials};
}

}  // namespace game
